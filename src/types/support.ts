export type ConversationStatus = 'open' | 'waiting_on_admin' | 'waiting_on_user' | 'closed'

export interface ActionButton {
  text: string
  url?: string
  callback?: string
}

export interface SupportAttachment {
  url: string
  original_name: string
}

export interface SupportMessage {
  id: number
  conversation_id: number
  user_id: number | string
  /** Markdown. */
  message: string | null
  action_buttons?: ActionButton[][] | null
  attachment_data?: SupportAttachment[] | null
  created_at: string
}

export interface SupportConversation {
  id: number
  subject: string
  status: ConversationStatus
  last_message?: string | null
  last_message_at?: string | null
  updated_at?: string
  messages?: SupportMessage[]
  /** The first message, in the answer to creating a conversation. */
  message?: SupportMessage
}
