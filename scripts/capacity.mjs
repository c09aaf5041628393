import { availableParallelism, totalmem } from 'node:os'

const GIGABYTE = 2 ** 30
// Containers often have all processors of their machine, but only a part of its memory.
const memory = Math.min(totalmem(), process.constrainedMemory() || Infinity)

/** How many browsers, checks or test files this machine carries side by side. Each takes a processor and 2 GB. */
export const capacity = Math.min(availableParallelism(), Math.max(1, Math.round(memory / (2 * GIGABYTE))))
