import { sessionGuard } from './sessionGuard'

/** Milliseconds. A request that has waited longer may be lost, and its answer would be out of date. */
const RECENT = 3000

/** How often anything may have changed at the service. */
let changes = 0

/**
 * Called whenever something may have changed at the service: a request that does more than read has ended, or the
 * service has told of a change.
 */
export function noteChange(): void {
  changes += 1
}

/** Whether anything may have changed since the page was opened. */
export const hasChanged = () => changes > 0

/**
 * Makes one request serve all callers who ask for the same while it is under way. Once anything may have changed at the
 * service, the next caller asks anew: an answer from before a step must never pass for the step's result.
 */
export function sharedAnswers<Args extends unknown[], Answer>(
  ask: (...args: Args) => Promise<Answer>,
): (...args: Args) => Promise<Answer> {
  let underWay: { answer: Promise<Answer>; isSame: (args: Args) => boolean } | undefined

  return (...args) => {
    if (underWay?.isSame(args)) return underWay.answer
    const question = JSON.stringify(args)
    const before = changes
    const begunAt = Date.now()
    const sameSession = sessionGuard()
    const own = {
      answer: ask(...args).finally(() => {
        if (underWay === own) underWay = undefined
      }),
      isSame: (others: Args) =>
        before === changes && sameSession() && Date.now() - begunAt < RECENT && JSON.stringify(others) === question,
    }
    underWay = own
    return own.answer
  }
}
