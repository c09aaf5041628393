import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import type { ActionButton } from '@/types/support'

export const fetchConversations = async () => recordsOf((await pathCall('GET /admin/support/conversations'))?.data)

export const fetchConversation = async (id: number) =>
  (await pathCall('GET /admin/support/conversations/:id', { at: { id } }))?.data ?? undefined

export const closeConversation = (id: number) => pathCall('POST /admin/support/conversations/:id/close', { at: { id } })

export const findUsers = async (q: string, signal: AbortSignal) =>
  recordsOf((await pathCall('GET /admin/support/users/search', { query: { q, limit: 10 }, signal }))?.data)

export const startChat = async (chat: { user_id: number; subject?: string; message?: string }) =>
  (await pathCall('POST /admin/support/conversations', { body: chat }))?.data ?? undefined

export const fetchSummary = async () => (await pathCall('GET /admin/support/dashboard'))?.data ?? undefined

export interface Reply {
  text: string
  files: File[]
  buttons: ActionButton[][]
}

export async function sendReply(id: number, { text, files, buttons }: Reply) {
  const form = new FormData()
  if (text) form.append('message', text)
  for (const file of files) form.append('attachments[]', file)
  if (buttons.length) form.append('action_buttons', JSON.stringify(buttons))
  const answer = await pathCall('POST /admin/support/conversations/:id/messages', { at: { id }, body: form })
  return answer?.data ?? undefined
}
