import { sessionGuard } from './sessionGuard'

/** A question that has waited longer may be lost, and what it asks for has moved on. */
const RECENT = 3000

let changes = 0

/** Told whenever something may have changed at the service: by a request that has ended, or by the service itself. */
export function noteChange(): void {
  changes += 1
}

/** Whether anything may have changed in the life of this page. */
export const hasChanged = () => changes > 0

/**
 * Who asks while the same question is under way gets its answer too. It is asked anew once anything may have changed
 * since: an answer from before a step must never pass for its result.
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
