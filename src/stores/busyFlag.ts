import type { Ref } from 'vue'
import { sessionGuard } from '@/shared/loads/sessionGuard'

/**
 * Keeps `flag` up while at least one of several overlapping tasks runs. Each session counts its own tasks, since one of
 * the former session may hang for long.
 */
export function busyFlag(flag: Ref<boolean>) {
  const countAnew = () => ({ running: 0, sameSession: sessionGuard() })
  let present = countAnew()
  return async function whileBusy<T>(task: () => Promise<T>): Promise<T> {
    if (!present.sameSession()) present = countAnew()
    const own = present
    own.running += 1
    flag.value = true
    try {
      return await task()
    } finally {
      own.running -= 1
      if (own === present) flag.value = own.running > 0
    }
  }
}
