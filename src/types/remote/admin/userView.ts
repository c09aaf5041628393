import type { ActionAnswer } from '../../api'
import type { UserFundsCheck, UserTroubleshootData, UserViewData } from '../../userView'
import type { Data } from '../answers'

/** Requests of the staff's screen about a single user. */
export interface AdminUserViewMethods {
  getUserViewData: (body: { userId: number; for: 'today' }) => Data<UserViewData>
  getUserTroubleshootData: (body: { userId: number }) => Data<UserTroubleshootData>
  /** Sets a new password, and signs the user out on all devices. */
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
  /**
   * With null as `botIds`, the trades of all the user's bots are deleted. Without `endDate`, only those of the first
   * day are.
   */
  deleteUserBotTradesByDate: (body: {
    data: { userId: number; botIds: number[] | null; startDate: string; endDate?: string }
  }) => Data<{ message?: string }>
}
