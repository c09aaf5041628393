import { computed, ref, shallowRef } from 'vue'
import { notify } from '@/shared/notify'
import { useAction } from '@/shared/useAction'
import { sendReply, type Reply } from './api'
import { fromHere, type DeskMessage } from './deskMessages'
import { buttonRows, isDeadLink, type ActionButtonEntry } from './replyButtons'
import type { Desk, ShownConversation } from './useDesk'

const MOST_FILES = 5

/** What is being written to the shown conversation. It stays when another one is chosen. */
export function useReply(desk: Desk) {
  const text = ref('')
  const files = ref<File[]>([])
  const rows = ref<ActionButtonEntry[][]>([])
  const isBuilding = ref(false)

  const buttons = computed(() => buttonRows(rows.value))
  const canSend = computed(() => text.value.trim() !== '' || files.value.length > 0 || buttons.value.length > 0)

  function addFiles(picked: File[]): void {
    const tooMany = Math.max(0, files.value.length + picked.length - MOST_FILES)
    if (tooMany) notify('warning', 'Maximum 5 files allowed.')
    files.value = [...files.value, ...picked.slice(tooMany)]
  }

  /** Shown at once, and until the service's copy is held. */
  const outgoing = shallowRef<{ message: DeskMessage; after: number } | null>(null)
  const thread = computed(() => {
    const { messages = [], id } = desk.shown.value ?? {}
    const sent = outgoing.value
    if (sent?.message.conversation_id !== id || !sent) return messages
    // Its copy may come over the channel before the answer does.
    return [...messages.filter(({ side }, place) => place < sent.after || side === 'user'), sent.message]
  })

  const { run, busy: sending } = useAction(({ id }: ShownConversation, reply: Reply) => sendReply(id, reply), {
    failed: () => 'Failed to send reply',
    then(message) {
      if (message) desk.take(fromHere(message))
    },
    recheck: desk.reread,
  })

  async function send(): Promise<void> {
    const conversation = desk.shown.value
    if (!conversation || sending.value || !canSend.value) return
    if (rows.value.flat().some(isDeadLink)) {
      isBuilding.value = true
      notify('warning', 'A reply button has an address that can’t be opened.')
      return
    }
    const draft = { text: text.value, files: files.value, rows: rows.value, isBuilding: isBuilding.value }
    const reply = { text: draft.text.trim(), files: draft.files, buttons: buttons.value }
    const { message } = fromHere({
      ...{ id: 0, conversation_id: conversation.id, user_id: 0, message: reply.text },
      action_buttons: reply.buttons,
      attachment_data: reply.files.map(({ name }) => ({ original_name: name, url: '' })),
      created_at: new Date().toISOString(),
    })
    outgoing.value = { message, after: conversation.messages.length }
    text.value = ''
    files.value = []
    rows.value = []
    isBuilding.value = false

    if (!(await run(conversation, reply))) {
      // More may have been written meanwhile.
      text.value = [draft.text, text.value].filter(Boolean).join('\n')
      files.value = [...draft.files, ...files.value].slice(0, MOST_FILES)
      rows.value = [...draft.rows, ...rows.value]
      isBuilding.value ||= draft.isBuilding
    }
    outgoing.value = null
  }

  return { text, files, rows, isBuilding, canSend, sending, addFiles, send, thread }
}

export type ReplyDraft = ReturnType<typeof useReply>
