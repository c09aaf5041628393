import type { Ref } from 'vue'
import { newestOnly } from '@/shared/loads/sessionGuard'

/**
 * Guards loads that fill the same state, whichever screen asks. Only the newest may write it. A silent load leaves the
 * busy mark alone, unless it outdates a load that has set the mark: then the mark stays until the newer answer is
 * there, so that no screen takes the gap between the two for an empty list.
 */
export function sharedLoads(busy: Ref<boolean>) {
  const begin = newestOnly()
  let marked = false

  const start = (silent: boolean) => {
    const isNewest = begin()
    if (!silent) {
      marked = true
      busy.value = true
    }
    const finish = () => {
      if (!marked || !isNewest()) return
      marked = false
      busy.value = false
    }
    return { isNewest, finish }
  }
  /** Drops the answers of all loads under way, and takes the busy mark away. */
  start.cancel = () => start(true).finish()
  return start
}

/** Like `newestOnly`, but for each record by itself: loads of different records do not outdate each other. */
export function newestOfEach() {
  const kinds = new Map<number, ReturnType<typeof newestOnly>>()
  return (id: number) => {
    const begin = kinds.get(id) ?? newestOnly()
    kinds.set(id, begin)
    return begin()
  }
}
