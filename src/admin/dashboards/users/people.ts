import type { Tone } from '@/shared/formats/tones'
import type { RecentUserRow } from '@/types/platform'

interface Badge {
  value: string
  tone: Tone
}

export function channelBadge({ google_id, telegram_id }: RecentUserRow): Badge {
  if (google_id) return { value: 'Google', tone: 'loss' }
  return telegram_id ? { value: 'Telegram', tone: 'info' } : { value: 'Email', tone: 'neutral' }
}

export function statusBadge({ locked, status, has_bots }: RecentUserRow): Badge {
  if (locked) return { value: 'Locked', tone: 'loss' }
  const isActive = status === 'active' || status === 'approved' || has_bots
  return isActive ? { value: 'Active', tone: 'profit' } : { value: 'Pending', tone: 'warn' }
}
