import type { Ref } from 'vue'

/** Keeps `flag` up while at least one of several overlapping tasks runs. */
export function busyFlag(flag: Ref<boolean>) {
  let running = 0
  return async function whileBusy<T>(task: () => Promise<T>): Promise<T> {
    running += 1
    flag.value = true
    try {
      return await task()
    } finally {
      running -= 1
      flag.value = running > 0
    }
  }
}
