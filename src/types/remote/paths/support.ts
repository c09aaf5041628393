/*
 * Describes the support requests as types: each key is a method and path, its parameters are what
 * is sent, and its result is the answer. Users and staff have separate interfaces, as staff get
 * the wider `AdminSupportConversation`. New messages go out as `FormData` on both sides.
 */
import type { ActionAnswer } from '../../api'
import type {
  AdminSupportConversation,
  SupportConversation,
  SupportedUser,
  SupportMessage,
  SupportStats,
} from '../../support'
import type { Data } from '../answers'

export interface SupportPaths {
  'GET /support/conversations': () => Data<SupportConversation[]>
  /** Starts a conversation with its first message, which the answer contains as well. */
  'POST /support/conversations': (form: FormData) => { data: SupportConversation }
  'GET /support/conversations/:id': () => { data: SupportConversation }
  'DELETE /support/conversations/:id': () => ActionAnswer
  'POST /support/conversations/:id/messages': (form: FormData) => { data: SupportMessage }
  'POST /support/conversations/:id/button-callback': (press: { message_id: number; callback: string }) => {
    /**
     * The answer to a pressed button has the same form as the answer to a sent message, so a
     * caller can handle both alike.
     */
    data: SupportMessage
  }
}

/** Requests of the staff about the support conversations of all users. */
export interface AdminSupportPaths {
  'GET /admin/support/dashboard': () => Data<{
    stats?: SupportStats | null
    recent?: AdminSupportConversation[] | null
  }>
  'GET /admin/support/users/search': (query: { q: string; limit: number }) => Data<SupportedUser[]>
  'GET /admin/support/conversations': () => Data<AdminSupportConversation[]>
  'POST /admin/support/conversations': (chat: {
    /**
     * Only the user is required, so staff can open a conversation without a subject or a first
     * message.
     */
    user_id: number
    subject?: string
    message?: string
  }) => Data<AdminSupportConversation>
  'GET /admin/support/conversations/:id': () => Data<AdminSupportConversation>
  'POST /admin/support/conversations/:id/messages': (form: FormData) => Data<SupportMessage>
  'POST /admin/support/conversations/:id/close': () => ActionAnswer
}
