import { promiseTimeout } from '@vueuse/core'

/** In milliseconds. */
const PATIENCE = 3000

/** Waits for a task whose result is useful but not necessary: after a few seconds the caller goes on without it. */
export const briefly = (task: Promise<unknown>): Promise<unknown> => Promise.race([task, promiseTimeout(PATIENCE)])
