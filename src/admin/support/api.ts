import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { accepted } from '@/shared/failures'
import type {
  ActionButton,
  AdminSupportConversation,
  SupportedUser,
  SupportMessage,
  SupportStats,
} from '@/types/support'

interface Answer<Data> {
  data?: Data | null
}

const address = (path: string) => serviceAddress(`/api/v1/admin/support${path}`)

async function get<Data>(path: string, config?: { params?: object; signal?: AbortSignal }) {
  return accepted((await http.get<Answer<Data> | null>(address(path), config)).data)?.data ?? undefined
}

async function post<Data>(path: string, body: object) {
  return accepted((await http.post<Answer<Data> | null>(address(path), body)).data)?.data ?? undefined
}

export const fetchConversations = async () => (await get<AdminSupportConversation[]>('/conversations')) ?? []

export const fetchConversation = (id: number) => get<AdminSupportConversation>(`/conversations/${id}`)

export const closeConversation = (id: number) => post(`/conversations/${id}/close`, {})

export const findUsers = async (q: string, signal: AbortSignal) =>
  (await get<SupportedUser[]>('/users/search', { params: { q, limit: 10 }, signal })) ?? []

export const startChat = (chat: { user_id: number; subject?: string; message?: string }) =>
  post<AdminSupportConversation>('/conversations', chat)

export const fetchSummary = () =>
  get<{ stats?: SupportStats | null; recent?: AdminSupportConversation[] | null }>('/dashboard')

export interface Reply {
  text: string
  files: File[]
  buttons: ActionButton[][]
}

export function sendReply(id: number, { text, files, buttons }: Reply) {
  const form = new FormData()
  if (text) form.append('message', text)
  for (const file of files) form.append('attachments[]', file)
  if (buttons.length) form.append('action_buttons', JSON.stringify(buttons))
  return post<SupportMessage>(`/conversations/${id}/messages`, form)
}
