import { promiseTimeout } from '@vueuse/core'

const PATIENCE = 3000

/** Waits for what is good to know first, but goes on without it when it takes long. */
export const briefly = (task: Promise<unknown>): Promise<unknown> => Promise.race([task, promiseTimeout(PATIENCE)])
