import { computed, watch } from 'vue'
import { accepted, hasUnknownOutcome } from '@/shared/answers/failures'
import type { SupportMessage } from '@/types/support'
import { useDraftOf } from './useDraft'

/** The most that one message may hold. */
export const MOST_CHARACTERS = 5000
export const MOST_FILES = 5

/** A message that is being written. `rows` holds its rows of buttons. */
interface Written<Row> {
  text: string
  files: File[]
  rows: Row[]
}

interface Sent<Row> extends Written<Row> {
  at: string
  /** The id of the newest message at that time. Later ones may be the service's copy of this message. */
  after: number
  /** Whether no answer came: the text stands in the field again, and may have arrived all the same. */
  isLost: boolean
}

interface ChatForm<Row> extends Written<Row> {
  sent: Sent<Row> | null
}

interface Conversation<Message, Row> {
  /** The side that writes here. */
  side: 'user' | 'staff'
  id: () => number | null
  /** Empty until the messages have loaded. */
  messages: () => Message[]
  /** Whether this side has written the message. */
  isOwn: (message: Message) => boolean
  /** Makes the entry that stands in the conversation while a message is on its way. */
  onItsWay: (message: SupportMessage, written: Written<Row>) => Message
  /** A sample of a row, by which stored drafts are checked. */
  row?: Row
}

/** With the line ends of a text field: texts come back from the service with others. */
const withLines = (text?: string | null) => (text ?? '').replace(/\r\n?/g, '\n')

/** Stands for the newest id while no messages have loaded: none then counts as a copy of the sent one. */
const UNKNOWN = Number.MAX_SAFE_INTEGER

/** Draft keys of the conversations whose last message has no answer yet. */
const underway = new Set<string>()

/** Puts a message that was sent back into the field, to be sent again. */
function giveBack<Row>(form: ChatForm<Row>, isLost: boolean): void {
  const { sent } = form
  if (!sent) return
  // The user may have written more meanwhile.
  form.text = [sent.text, form.text].filter(Boolean).join('\n')
  form.files = [...sent.files, ...form.files]
  form.rows = [...sent.rows, ...form.rows]
  form.sent = isLost ? { ...sent, isLost } : null
}

/** A message that seemed lost was put back into the field. This takes it out again, since it has arrived after all. */
function takeAway<Row>(form: ChatForm<Row>): void {
  if (!form.sent) return
  const { text, files, rows } = form.sent
  const arrived = new Set(rows.map((row) => JSON.stringify(row)))
  const rest = form.text.slice(text.length)
  // Where somebody has gone on typing the last word, the text is no longer that message.
  if (form.text.startsWith(text) && !/^\S/.test(rest)) form.text = rest.trimStart()
  form.files = form.files.filter((file) => !files.includes(file))
  form.rows = form.rows.filter((row) => !arrived.has(JSON.stringify(row)))
  form.sent = null
}

/**
 * Holds the message that is being written to a conversation. Each conversation has a draft of its own: a message that
 * could not be sent comes back to it, whichever conversation is shown by then.
 */
export function useChatDraft<Message extends SupportMessage, Row = never>({
  side,
  id,
  messages,
  isOwn,
  onItsWay,
  row,
}: Conversation<Message, Row>) {
  const key = () => `chat/${side}/${id()}`
  const rows = row === undefined ? [] : [row]
  const like = { rows, sent: { text: '', files: [], rows, at: '', after: 0, isLost: false } }
  const empty = (): ChatForm<Row> => ({ text: '', files: [], rows: [], sent: null })

  const opened = useDraftOf(key, empty, like)
  watch(
    opened,
    ({ form }) => {
      // If no request of this page has sent the message, the page was reloaded before an answer came.
      if (!form.value.sent?.isLost && !underway.has(key())) giveBack(form.value, true)
    },
    { immediate: true, flush: 'sync' },
  )
  const draft = computed(() => opened.value.form.value)
  const sent = computed(() => draft.value.sent)
  const leaving = computed(() => (sent.value?.isLost ? null : sent.value))

  function newest(): number {
    const known = messages().map((one) => one.id)
    return known.length ? Math.max(...known) : UNKNOWN
  }
  // Whoever writes at once may be faster than the messages, which then load while the new one is on its way.
  watch(messages, () => {
    if (leaving.value?.after === UNKNOWN) leaving.value.after = newest()
  })

  const isCopy = (message: Message) => message.id > (sent.value?.after ?? Infinity) && isOwn(message)
  const thread = computed(() => {
    if (!leaving.value) return messages()
    const { text, files, at } = leaving.value
    const attachment_data = files.map(({ name }) => ({ original_name: name, url: '' }))
    const message = { id: 0, conversation_id: id() ?? 0, user_id: 0, message: text, attachment_data, created_at: at }
    // The service's copy may arrive before the answer to the request.
    return [...messages().filter((one) => !isCopy(one)), onItsWay(message, leaving.value)]
  })

  watch(
    () => {
      const text = sent.value?.isLost ? withLines(sent.value.text) : null
      return text !== null && messages().some((one) => isCopy(one) && withLines(one.message) === text)
    },
    (hasArrived) => hasArrived && takeAway(draft.value),
    { immediate: true },
  )

  /** Sends the written message. The field is free for the next one at once. */
  async function deliver<Answer>(send: (message: Written<Row>) => Promise<Answer>): Promise<Answer> {
    const own = opened.value.form
    const ownKey = key()
    const message = { ...own.value, text: own.value.text.trim() }
    own.value = { ...empty(), sent: { ...message, at: new Date().toISOString(), after: newest(), isLost: false } }
    underway.add(ownKey)
    try {
      const answer = accepted(await send(message))
      own.value.sent = null
      return answer
    } catch (error) {
      giveBack(own.value, hasUnknownOutcome(error))
      throw error
    } finally {
      underway.delete(ownKey)
    }
  }

  return {
    draft,
    /** All messages, with the one that is on its way. */
    thread,
    isSending: computed(() => leaving.value !== null),
    /** How much may be written and attached, so that the message on its way still fits in should it come back. */
    most: computed(() => ({
      characters: MOST_CHARACTERS - (leaving.value?.text ? leaving.value.text.length + 1 : 0),
      files: MOST_FILES - (leaving.value?.files.length ?? 0),
    })),
    deliver,
  }
}
