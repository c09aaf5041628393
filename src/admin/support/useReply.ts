import { computed, ref, watch } from 'vue'
import { always, failureStatus } from '@/shared/answers/failures'
import { useChatDraft } from '@/shared/forms/useChatDraft'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import { sendReply } from './api'
import { fromHere } from './deskMessages'
import { buttonRows, isDeadLink, newEntry } from './replyButtons'
import type { Desk, ShownConversation } from './useDesk'

/** The reply that is being written to the selected conversation. */
export function useReply(desk: Desk) {
  const { selectedId, shown, chatFailed } = desk
  /** Whether the selected conversation is shown. Until it has loaded, another one may still be. */
  const isShown = computed(() => shown.value !== null && shown.value.id === selectedId.value)
  const messages = computed(() => shown.value?.messages ?? [])

  const {
    draft: form,
    thread,
    isSending: sending,
    most,
    deliver,
  } = useChatDraft({
    side: 'staff',
    id: () => selectedId.value,
    messages: () => (isShown.value ? messages.value : []),
    isOwn: ({ side }) => side === 'staff',
    onItsWay: (message, { rows }) => fromHere({ ...message, action_buttons: buttonRows(rows) }).message,
    row: [newEntry()],
  })
  const isBuilding = ref(false)
  watch(selectedId, () => {
    isBuilding.value = false
  })

  const hasContent = computed(() => {
    const { text, files, rows } = form.value
    return text.trim() !== '' || files.length > 0 || buttonRows(rows).length > 0
  })
  /** Whether the reply may be sent. After a failed load nobody knows what has been said since. */
  const canSend = computed(() => hasContent.value && isShown.value && !chatFailed.value)

  function addFiles(picked: File[]): void {
    const { files } = form.value
    const tooMany = Math.max(0, files.length + picked.length - most.value.files)
    if (tooMany) notify('warning', 'Maximum 5 files allowed.')
    form.value.files = [...files, ...picked.slice(tooMany)]
  }

  const { run, failure } = useAction(
    ({ id }: ShownConversation) =>
      deliver(({ text, files, rows }) => sendReply(id, { text, files, buttons: buttonRows(rows) })),
    {
      failed: always('Failed to send reply'),
      then(message) {
        if (message) desk.take(fromHere(message))
      },
      recheck: desk.reread,
    },
  )

  async function send(): Promise<void> {
    const conversation = shown.value
    if (!conversation || sending.value || !canSend.value) return
    if (form.value.rows.flat().some(isDeadLink)) {
      isBuilding.value = true
      notify('warning', 'A reply button has an address that can’t be opened.')
      return
    }
    const wasBuilding = isBuilding.value
    isBuilding.value = false
    const isSent = await run(conversation)
    // After a refusal the conversation is read again, since somebody else may have closed it. After a success there is
    // nothing to load: the next reply need not wait.
    if (!isSent && (failureStatus(failure.value?.error) ?? 500) < 500) void desk.reread()
    if (!isSent && conversation.id === selectedId.value) isBuilding.value ||= wasBuilding
  }

  return {
    form,
    isBuilding,
    canSend,
    sending,
    most,
    addFiles,
    send,
    thread: computed(() => (isShown.value ? thread.value : messages.value)),
  }
}

export type ReplyDraft = ReturnType<typeof useReply>
