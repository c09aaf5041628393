import type { FeatureFlagRecord } from '@/types/troubleshoot'

const LABELS: Partial<Record<string, string>> = {
  live_trading: 'Live Trading',
  allow_trading: 'Allow Trading',
  allow_signin: 'Allow Sign In',
  allow_signup_email: 'Allow Sign Up (Email)',
  allow_signup_google: 'Allow Sign Up (Google)',
  allow_signup_telegram: 'Allow Sign Up (Telegram)',
  allow_telegram: 'Allow Telegram Messages',
  allow_email: 'Allow Email Sending',
  allow_discord: 'Allow Discord Messages',
  allow_subscription_purchase: 'Allow Subscription Purchase',
  allow_subscription_cancel: 'Allow Subscription Cancel',
  allow_creem_payments: 'Payment — Card (USD · Creem)',
  allow_tagadapay_payments: 'Payment — Card (INR · TagadaPay)',
  allow_zelvo_payments: 'Payment — UPI (auto-verified · Zelvo)',
  allow_upi_payments: 'Payment — UPI',
  ai_helper: 'AI Helper (Admin)',
  support_chat: 'Support Chat (Users)',
  user_ai_helper: 'AI Helper (User)',
  user_ai_helper_only_admin_access: 'AI Helper — Admin Access Only',
  disable_user_emails: 'Disable User Emails',
}
const known = (key: string) => (Object.hasOwn(LABELS, key) ? LABELS[key] : undefined)
export const flagLabel = (key: string) => known(key) ?? key

export function foundFlags(flags: readonly FeatureFlagRecord[], search?: string | null): readonly FeatureFlagRecord[] {
  const text = (search ?? '').toLowerCase()
  return flags.filter(({ key, description }) =>
    [key, known(key), description].some((part) => (part ?? '').toLowerCase().includes(text)),
  )
}

interface TradingFlag {
  on: string
  off: string
  /** The label of the box that has users told by mail. */
  notify: string
}

/**
 * These flags change what happens to people's money. Their question says what they do, and offers to tell users by
 * mail.
 */
export const TRADING_FLAGS: Partial<Record<string, TradingFlag>> = {
  allow_trading: {
    on: 'This will enable auto trading globally. Active bots will resume automated options trading.',
    off: 'This will disable auto trading globally. Active bots will stop placing new trades. Existing positions are unaffected.',
    notify: 'Notify all users with active bots via email',
  },
  live_trading: {
    on: 'This will enable live trading globally. Users can switch their bots to live trading mode.',
    off: 'This will disable live trading globally. Live bots will not execute real orders. Paper trading remains available.',
    notify: 'Notify all paid plan users via email',
  },
}

/** A change of a flag, either for everyone or for beta users. */
export interface FlagChange {
  key: string
  field: 'value' | 'beta_value'
  to: boolean
}

export const changeQuestion = ({ key, field, to }: FlagChange) => ({
  title: `${to ? 'Enable' : 'Disable'} ${flagLabel(key)}?`,
  message: `This will ${to ? 'enable' : 'disable'} the "${flagLabel(key)}" feature for ${field === 'value' ? 'everyone' : 'beta users only'}.`,
  ok: to ? 'Enable' : 'Disable',
  color: to ? 'positive' : 'negative',
  danger: !to,
})

export function changeNotice({ key, field, to }: FlagChange, notified: number): string {
  const text = `'${flagLabel(key)}' ${field === 'beta_value' ? 'beta ' : ''}${to ? 'enabled' : 'disabled'}`
  return notified > 0 ? `${text} — notified ${notified} user(s)` : text
}
