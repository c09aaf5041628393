import { hasUnknownOutcome, messageOf } from './failures'
import type { FieldValues } from './fields'
import { isRecord } from './storedJson'

/** The fields that differ from how they were before. */
export const changedIn = (edited: object, before: unknown): FieldValues =>
  Object.fromEntries(
    Object.entries(edited).filter(
      ([name, value]) => JSON.stringify(value) !== JSON.stringify(isRecord(before) ? before[name] : undefined),
    ),
  )

/**
 * A record as it is by now with what was changed in its form, for a service that takes only whole ones: what somebody
 * else has changed since the form was filled stays.
 */
export const withChanges = <Form extends object>(present: Form, edited: object, before: unknown): Form => ({
  ...present,
  ...changedIn(edited, before),
})

/**
 * What is read on the way to a change, before anything is sent. Without an answer the change has failed: nobody has to
 * wonder whether it was made.
 */
export async function readFirst<Answer>(reading: Promise<Answer>): Promise<Answer> {
  try {
    return await reading
  } catch (cause) {
    if (!hasUnknownOutcome(cause)) throw cause
    throw new Error(messageOf(cause, 'No answer'), { cause })
  }
}
