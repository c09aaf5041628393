import type { FeatureFlagRecord } from '@/types/troubleshoot'

/** A flag without a value is switched on for everybody. */
const FLAGS: readonly [key: string, description: string, value?: boolean][] = [
  ['live_trading', "Orders with users' own money"],
  ['allow_trading', 'Bots may open trades'],
  ['allow_signin', 'Users may sign in'],
  ['allow_signup_email', 'New accounts by e-mail'],
  ['allow_signup_google', 'New accounts by Google'],
  ['allow_signup_telegram', 'New accounts by Telegram'],
  ['allow_telegram', 'Messages by Telegram'],
  ['allow_email', 'Mails of every kind'],
  ['allow_discord', 'Messages by Discord'],
  ['allow_subscription_purchase', 'Plans can be bought'],
  ['allow_subscription_cancel', 'Plans can be cancelled'],
  ['ai_helper', "The administrators' assistant"],
  ['support_chat', 'The chat with support'],
  ['user_ai_helper', "The users' assistant"],
  ['user_ai_helper_only_admin_access', 'Only staff see the assistant', false],
  ['disable_user_emails', 'Users get no mails', false],
]

export const usualFlags = (): FeatureFlagRecord[] =>
  FLAGS.map(([key, description, value = true]) => ({ key, value, beta_value: false, description }))

export const isOn = (flags: readonly FeatureFlagRecord[], wanted: string) =>
  flags.find(({ key }) => key === wanted)?.value ?? true
