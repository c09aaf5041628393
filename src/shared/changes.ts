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
