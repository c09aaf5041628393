import type { AiServiceMessage } from '@/types/assistant'

/** A message as it is held, stored and shown. */
export interface AiChatMessage extends AiServiceMessage {
  /** The service's number, or a random text for what only this browser knows. */
  id: string
  /** Of a message that only this browser knows: the service's newest one at that time. */
  after?: number
}

const numberOf = ({ id }: AiChatMessage) => (/^\d+$/.test(id) ? Number(id) : null)
const numbersOf = (messages: AiChatMessage[]) => messages.flatMap((message) => numberOf(message) ?? [])

const isUnfinished = ({ role, processed }: AiChatMessage) => role === 'assistant' && processed === false

export const fromService = (message: AiServiceMessage): AiChatMessage => ({ ...message, id: String(message.id) })

/** Messages that only this browser knows stand before those that the service has numbered. */
export const inOrder = (messages: AiChatMessage[]): AiChatMessage[] =>
  [...messages].sort((one, other) => {
    const first = numberOf(one)
    const second = numberOf(other)
    if (first !== null && second !== null) return first - second
    if (first === null && second === null) return Number(one.timestamp) - Number(other.timestamp)
    return first === null ? -1 : 1
  })

/**
 * Adds what has arrived, by whichever way, to what is held. Each message is held once; an answer that was not complete
 * gives way to its complete copy. Tells which messages are new.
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

/** The question has its number from now on. Its copy may have come before. */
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

/** Between the message before it and the next one. */
const placeOf = (message: AiChatMessage) => numberOf(message) ?? (message.after ?? 0) + 0.5

/** The messages that only this browser knows: questions that aren't among the stored ones, each with its failure. */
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
 * As they are read: what only this browser knows stands where it was written, and gives way to the service's own copy
 * while its number is still on the way.
 */
export const asRead = (messages: AiChatMessage[]): AiChatMessage[] =>
  [...onlyHere(messages, messages), ...messages.filter((message) => numberOf(message) !== null)].sort(
    (one, other) => placeOf(one) - placeOf(other),
  )

/** Whether the last question has no complete answer yet. That one could not be asked answers only itself. */
export function awaitsAnswer(messages: AiChatMessage[]): boolean {
  const question = messages.findLast(({ role }) => role === 'user')
  const answer = messages.findLast(({ role, error }) => role === 'assistant' && !error)
  if (!question || asRead(messages).at(-1)?.error) return false
  if (!answer || isUnfinished(answer)) return true
  const asked = numberOf(question)
  const answered = numberOf(answer)
  return asked !== null && answered !== null && answered < asked
}

/** The newest message that is held complete, 0 without any: later ones are asked for. */
export const newestNumber = (messages: AiChatMessage[]): number =>
  Math.max(0, ...numbersOf(messages.filter((message) => !isUnfinished(message))))

/** Messages before this one are asked for. */
export const oldestNumber = (messages: AiChatMessage[]): number | undefined =>
  numbersOf(messages).sort((one, other) => one - other)[0]
