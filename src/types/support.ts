import type { Numeric } from './api'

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
  /** The author of a message by staff. Sent only to staff. */
  sender?: { id: number | string; name: string } | null
}

export interface SupportConversation {
  id: number
  subject: string
  status: ConversationStatus
  last_message?: string | null
  last_message_at?: string | null
  updated_at?: string
  messages?: SupportMessage[]
  /** The first message. Sent only in the answer to creating a conversation. */
  message?: SupportMessage
}

export interface SupportedUser {
  id: number
  name: string
  email: string
  /** This and the fields below come only with a single conversation. */
  plan?: { name: string; is_paid: boolean; cost: Numeric } | null
  channel?: string | null
  account_age?: string | null
  created_at?: string
}

interface TradeSums {
  total?: Numeric
  profitable?: Numeric
  pnl?: Numeric
}

/** A support conversation as staff see it. */
export interface AdminSupportConversation extends Omit<SupportConversation, 'subject'> {
  subject?: string | null
  user?: SupportedUser | null
  /** Sent only by the support dashboard. */
  message_count?: number
  /** This and `stats` come only with a single conversation. */
  bots?: { id: number; name: string; is_active: boolean }[] | null
  stats?: {
    todo: { percent: Numeric; completed: Numeric; total: Numeric }
    trades_today?: TradeSums | null
    trades_overall?: TradeSums | null
  } | null
}

/** The number of conversations, by status. */
export type SupportStats = Record<ConversationStatus | 'total', number>
