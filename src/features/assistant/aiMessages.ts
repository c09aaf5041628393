import type { AiServiceMessage } from '@/types/assistant'

/** A message of the conversation, as it is held, stored and shown. */
export interface AiChatMessage extends AiServiceMessage {
  /** The service's number, or a random text for a message that only this browser knows. */
  id: string
  /** For a message that only this browser knows: the number of the service's newest message at that time. */
  after?: number
}

const numberOf = ({ id }: AiChatMessage) => (/^\d+$/.test(id) ? Number(id) : null)
const numbersOf = (messages: AiChatMessage[]) => messages.flatMap((message) => numberOf(message) ?? [])

const isUnfinished = ({ role, processed }: AiChatMessage) => role === 'assistant' && processed === false

export const fromService = (message: AiServiceMessage): AiChatMessage => ({ ...message, id: String(message.id) })

/** Sorts messages by their number. Those that only this browser knows come first, by their time. */
export const inOrder = (messages: AiChatMessage[]): AiChatMessage[] =>
  [...messages].sort((one, other) => {
    const first = numberOf(one)
    const second = numberOf(other)
    if (first !== null && second !== null) return first - second
    if (first === null && second === null) return Number(one.timestamp) - Number(other.timestamp)
    return first === null ? -1 : 1
  })

/**
 * Adds arrived messages to the held ones, whichever way they came. Each message is held once; an answer that was not
 * complete gives way to its complete copy. Tells which messages are new.
 */
export function merge(held: AiChatMessage[], arrived: AiChatMessage[]) {
  const byId = new Map(held.map((message) => [message.id, message]))
  const added = arrived.filter((message) => {
    const known = byId.get(message.id)
    const isNew = !known || (isUnfinished(known) && message.processed === true)
    if (isNew) byId.set(message.id, message)
    return isNew
  })
  return { messages: inOrder([...byId.values()]), added }
}

/**
 * Gives the question `localId` the number under which the service has stored it. A copy with that number may have
 * arrived before, and is dropped.
 */
export function numbered(held: AiChatMessage[], localId: string, stored: Partial<AiServiceMessage>): AiChatMessage[] {
  const id = String(stored.id)
  const others = held.filter((message) => message.id !== id)
  return inOrder(
    others.map((message) =>
      message.id === localId
        ? { ...message, id, timestamp: stored.timestamp ?? message.timestamp, after: undefined }
        : message,
    ),
  )
}

/**
 * Returns a message's place in the conversation. One that only this browser knows stands between the message before it
 * and the next one.
 */
const placeOf = (message: AiChatMessage) => numberOf(message) ?? (message.after ?? 0) + 0.5

/**
 * Returns the messages that only this browser knows: questions that aren't among the stored ones, each with its
 * failure.
 */
export function onlyHere(messages: AiChatMessage[], stored: AiChatMessage[]): AiChatMessage[] {
  const isStored = (question: AiChatMessage) =>
    stored.some(
      (other) =>
        other.role === 'user' && other.content === question.content && (numberOf(other) ?? 0) > placeOf(question),
    )
  let isUnknown = true
  return messages.filter((message) => {
    if (numberOf(message) !== null) return false
    if (message.role === 'user') isUnknown = !isStored(message)
    return isUnknown
  })
}

/**
 * Returns the messages in the order of reading. Those that only this browser knows stand where they were written. A
 * question whose number is still on the way gives way to the service's own copy of it.
 */
export const asRead = (messages: AiChatMessage[]): AiChatMessage[] =>
  [...onlyHere(messages, messages), ...messages.filter((message) => numberOf(message) !== null)].sort(
    (one, other) => placeOf(one) - placeOf(other),
  )

/**
 * Tells whether the last question has no complete answer yet. A notice of failure settles only the question that
 * failed.
 */
export function awaitsAnswer(messages: AiChatMessage[]): boolean {
  const question = messages.findLast(({ role }) => role === 'user')
  const answer = messages.findLast(({ role, error }) => role === 'assistant' && !error)
  if (!question || asRead(messages).at(-1)?.error) return false
  if (!answer || isUnfinished(answer)) return true
  const asked = numberOf(question)
  const answered = numberOf(answer)
  return asked !== null && answered !== null && answered < asked
}

/** Returns the number of the newest complete message, or 0. The service is asked for the messages after it. */
export const newestNumber = (messages: AiChatMessage[]): number =>
  Math.max(0, ...numbersOf(messages.filter((message) => !isUnfinished(message))))

/** Returns the number of the oldest message. The service is asked for the messages before it. */
export const oldestNumber = (messages: AiChatMessage[]): number | undefined =>
  numbersOf(messages).sort((one, other) => one - other)[0]
