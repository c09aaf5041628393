import { ServiceFailure, hasUnknownOutcome, messageOf } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import type { FieldValues } from './fields'

/** The fields of a form that differ from the record before it was edited. */
export const changedIn = (edited: object, before: unknown): FieldValues =>
  Object.fromEntries(
    Object.entries(edited).filter(
      ([name, value]) => JSON.stringify(value) !== JSON.stringify(isRecord(before) ? before[name] : undefined),
    ),
  )

export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * Puts an edited value over the present one. A list keeps the entries that others have added, and misses those that
 * others have taken out; a map keeps its other entries.
 */
function laidOver(present: unknown, edited: unknown, before: unknown): unknown {
  if (isSame(present, before)) return edited
  if (Array.isArray(present) && Array.isArray(edited) && Array.isArray(before)) {
    const isIn = (list: unknown[], entry: unknown) => list.some((one) => isSame(one, entry))
    const kept = present.filter((entry) => isIn(edited, entry) || !isIn(before, entry))
    return [...kept, ...edited.filter((entry) => !isIn(before, entry) && !isIn(kept, entry))]
  }
  if (isRecord(present) && isRecord(edited) && isRecord(before)) return withChanges(present, edited, before)
  return edited
}

/**
 * The present record with the changes of a form, for a service that takes only whole records: changes that somebody
 * else has made since the form was filled stay, in lists and maps too.
 */
export function withChanges<Form extends object>(present: Form, edited: object, before: unknown): Form {
  const presentFields = new Map<string, unknown>(Object.entries(present))
  const changes = Object.entries(changedIn(edited, before)).map(([name, value]) => {
    return [name, laidOver(presentFields.get(name), value, isRecord(before) ? before[name] : undefined)]
  })
  return { ...present, ...Object.fromEntries(changes) }
}

/**
 * Reads a record before a change to it is sent. If reading gets no answer, nothing was changed: the error thrown then
 * is one of known outcome. If the session changes hands meanwhile, the change would go out as somebody else's.
 */
export async function readFirst<Answer>(reading: Answer | Promise<Answer>): Promise<Answer> {
  const sameSession = sessionGuard()
  try {
    const answer = await reading
    if (!sameSession()) throw new ServiceFailure('The session has ended', { status: 401, isOutdated: true })
    return answer
  } catch (cause) {
    if (!hasUnknownOutcome(cause)) throw cause
    throw new Error(messageOf(cause, 'No answer'), { cause })
  }
}
