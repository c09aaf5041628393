import type { ActionAnswer } from '../../api'
import type { UserFundsCheck, UserTroubleshootData, UserViewData } from '../../userView'
import type { Data } from '../answers'

/** What the staff's screen about one user asks for and does. */
export interface AdminUserViewMethods {
  getUserViewData: (body: { userId: number; for: 'today' }) => Data<UserViewData>
  getUserTroubleshootData: (body: { userId: number }) => Data<UserTroubleshootData>
  /** Signs the user out everywhere. */
  resetUserPassword: (body: {
    data: { userId: number; password: string; password_confirmation: string }
  }) => ActionAnswer & Data<{ revoked_sessions?: number }>
  sendUserPasswordResetLink: (body: { data: { userId: number } }) => ActionAnswer
  addUserMainWalletBalance: (body: { data: { userId: number; amount: number } }) => ActionAnswer
  fetchUserFunds: (body: { data: { userId: number } }) => Data<UserFundsCheck>
  /** Deletes the trades that the bot opened today, or all of them. */
  resetUserBotTrades: (body: {
    data: { botId: number; resetType: 'today' | 'all' }
  }) => Data<{ deletedCount?: number; message?: string }>
  /** `botIds`: null for all bots of the user. Without an end only the first day counts. */
  deleteUserBotTradesByDate: (body: {
    data: { userId: number; botIds: number[] | null; startDate: string; endDate?: string }
  }) => Data<{ message?: string }>
}
