import type { ReferralInfo } from '@/types/profile'

interface ReferralField {
  label: string
  value: string
  copyName: string
  done: string
  failed: string
  logLabel: string
  caption?: string
}

const copied = (what: string, name: string) => ({
  copyName: `Copy ${what}`,
  done: `${name} copied to clipboard!`,
  failed: `Failed to copy ${what}`,
  logLabel: `Error copying ${what}:`,
})

/** The referral code and both links, as fields to copy from. Without a code there are no links either. */
export function referralFields(
  { referCode, webReferralLink, telegramReferralLink }: ReferralInfo,
  origin: string,
): ReferralField[] {
  const code = String(referCode ?? '')
  const webLink = code ? webReferralLink || `${origin}/app/signup?ref=${code}` : ''
  return [
    { label: 'Your Referral Code', value: code, ...copied('referral code', 'Referral code') },
    {
      label: 'Web Referral Link',
      value: webLink,
      ...copied('web link', 'Web referral link'),
      caption: 'Share this link to invite others via web',
    },
    {
      label: 'Telegram Referral Link',
      value: (code && telegramReferralLink) || '',
      ...copied('telegram link', 'Telegram referral link'),
      caption: 'Share this link to invite others via Telegram',
    },
  ]
}
