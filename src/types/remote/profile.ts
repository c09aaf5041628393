/*
 * Types the calls with which users read and change their own account, as functions from the body
 * sent to the answer. Renaming and disconnecting a login answer with the user record, which may be
 * missing or null.
 */
import type { ActionAnswer } from '../api'
import type { ReferralInfo, SettingsGroup, StoredSettings } from '../profile'
import type { SessionUser } from '../session'
import type { Data } from './answers'

export type UserAnswer = Data<{ user?: SessionUser | null }>
type TradesAnswer = Data<{ message?: string | null }>

/** Requests of users about their own account. */
export interface ProfileMethods {
  getReferralCode: () => Data<ReferralInfo>
  updateProfile: (body: { name: string }) => UserAnswer
  getSettings: () => Data<{ settings?: StoredSettings | null }>
  /**
   * Each call carries one group, so saving both kinds takes two calls.
   */
  updateSettings: (body: { type: 'global' | 'view'; settings: SettingsGroup }) => ActionAnswer
  updatePassword: (body: {
    current_password: string
    new_password: string
    new_password_confirmation: string
  }) => ActionAnswer
  disconnectGoogle: (body: { current_password: string }) => UserAnswer
  disconnectTelegram: (body: { current_password: string }) => UserAnswer
  closeAllOpenTrades: () => TradesAnswer
  resetTodayTrades: () => TradesAnswer
  resetAllTrades: () => TradesAnswer
  resetAllBotTrades: () => TradesAnswer
}
