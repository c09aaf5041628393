import type { Tone } from '@/shared/formats/tones'

type Days = number | null | undefined

/** Writes how many days a market's next options have left; empty where that isn't known. */
export function daysLeft(remaining: Days): string {
  if (remaining === null || remaining === undefined) return ''
  const days = Math.round(remaining)
  if (days < 0) return 'Expired'
  if (days === 0) return 'Today'
  return days === 1 ? '1 day' : `${days} days`
}

/** Colours the last days before the expiry: prices move faster then. */
export function expiryTone(remaining: Days): Tone | undefined {
  if (remaining === null || remaining === undefined) return undefined
  const days = Math.round(remaining)
  if (days <= 1) return 'loss'
  return days <= 3 ? 'warn' : undefined
}
