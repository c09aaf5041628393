import type { Tone } from '@/shared/formats/tones'

/** The statuses as the staff read them: a user is "Waiting" for an answer, or has been "Replied" to. */
export const STATUSES: Record<string, { label: string; tone: Tone }> = {
  open: { label: 'Open', tone: 'info' },
  waiting_on_admin: { label: 'Waiting', tone: 'warn' },
  waiting_on_user: { label: 'Replied', tone: 'profit' },
  closed: { label: 'Closed', tone: 'neutral' },
}
