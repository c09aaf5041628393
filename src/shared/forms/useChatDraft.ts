import { computed, watch } from 'vue'
import { accepted, hasUnknownOutcome } from '@/shared/answers/failures'
import type { SupportMessage } from '@/types/support'
import { useDraftOf } from './useDraft'

/** What a message may hold. */
export const MOST_CHARACTERS = 5000
export const MOST_FILES = 5

/** A message as it is written. `rows` are those of its buttons. */
interface Written<Row> {
  text: string
  files: File[]
  rows: Row[]
}

interface Sent<Row> extends Written<Row> {
  at: string
  /** The newest message that was known by then. What came later may be its copy. */
  after: number
  /** No answer came: it stands in the field again, and may have arrived all the same. */
  isLost: boolean
}

interface ChatForm<Row> extends Written<Row> {
  sent: Sent<Row> | null
}

interface Conversation<Message, Row> {
  /** Which side of it writes here. */
  side: 'user' | 'staff'
  id: () => number | null
  /** Its messages; none until they have loaded. */
  messages: () => Message[]
  /** Whether this side has written it. */
  isOwn: (message: Message) => boolean
  /** How a message stands in the conversation while it is on its way. */
  onItsWay: (message: SupportMessage, written: Written<Row>) => Message
  /** What a row looks like. */
  row?: Row
}

/** Texts travel with other line ends than they are written with. */
const withLines = (text?: string | null) => (text ?? '').replace(/\r\n?/g, '\n')

const UNKNOWN = Number.MAX_SAFE_INTEGER

/** Messages without an answer yet, by conversation. */
const underway = new Set<string>()

function giveBack<Row>(form: ChatForm<Row>, isLost: boolean): void {
  const { sent } = form
  if (!sent) return
  // More may have been written meanwhile.
  form.text = [sent.text, form.text].filter(Boolean).join('\n')
  form.files = [...sent.files, ...form.files]
  form.rows = [...sent.rows, ...form.rows]
  form.sent = isLost ? { ...sent, isLost } : null
}

/** What was told as lost has arrived: nobody has to send it again. */
function takeAway<Row>(form: ChatForm<Row>): void {
  if (!form.sent) return
  const { text, files, rows } = form.sent
  const arrived = new Set(rows.map((row) => JSON.stringify(row)))
  const rest = form.text.slice(text.length)
  // What somebody has made another word of is no longer that message.
  if (form.text.startsWith(text) && !/^\S/.test(rest)) form.text = rest.trimStart()
  form.files = form.files.filter((file) => !files.includes(file))
  form.rows = form.rows.filter((row) => !arrived.has(JSON.stringify(row)))
  form.sent = null
}

/**
 * What is being written to a conversation. Each has a draft of its own: a message that could not be sent comes back to
 * it, whichever is shown by then.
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
      // The page was loaded anew before an answer came.
      if (!form.value.sent?.isLost && !underway.has(key())) giveBack(form.value, true)
    },
    { immediate: true, flush: 'sync' },
  )
  const draft = computed(() => opened.value.form.value)
  const sent = computed(() => draft.value.sent)
  const leaving = computed(() => (sent.value?.isLost ? null : sent.value))

  const isCopy = (message: Message) => message.id > (sent.value?.after ?? Infinity) && isOwn(message)
  const thread = computed(() => {
    if (!leaving.value) return messages()
    const { text, files, at } = leaving.value
    const attachment_data = files.map(({ name }) => ({ original_name: name, url: '' }))
    const message = { id: 0, conversation_id: id() ?? 0, user_id: 0, message: text, attachment_data, created_at: at }
    // Its copy may come before the answer does.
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

  /** Sends what is written. The field is free for more at once. */
  async function deliver<Answer>(send: (message: Written<Row>) => Promise<Answer>): Promise<Answer> {
    const own = opened.value.form
    const ownKey = key()
    const message = { ...own.value, text: own.value.text.trim() }
    const known = messages().map((one) => one.id)
    const after = known.length ? Math.max(...known) : UNKNOWN
    own.value = { ...empty(), sent: { ...message, at: new Date().toISOString(), after, isLost: false } }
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
    /** The messages, with the one that is on its way. */
    thread,
    isSending: computed(() => leaving.value !== null),
    /** What may be written and attached, so that the message on its way still fits in should it come back. */
    most: computed(() => ({
      characters: MOST_CHARACTERS - (leaving.value?.text ? leaving.value.text.length + 1 : 0),
      files: MOST_FILES - (leaving.value?.files.length ?? 0),
    })),
    deliver,
  }
}
