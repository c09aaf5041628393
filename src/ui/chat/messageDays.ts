import { toDate } from '@/shared/formats/times'

interface Day<Message> {
  /** Identifies the day. Empty for messages whose time can't be read. */
  key: string
  label: string
  messages: Message[]
}

const FORM = { day: 'numeric', month: 'short', year: 'numeric' } as const

function labelOf(date: Date, now: Date): string {
  const yesterday = new Date(now)
  yesterday.setDate(now.getDate() - 1)
  if (date.toDateString() === now.toDateString()) return 'Today'
  return date.toDateString() === yesterday.toDateString() ? 'Yesterday' : date.toLocaleDateString([], FORM)
}

/** Groups messages by the day on which they were written. The days come in the order in which they first occur. */
export function messageDays<Message extends { created_at: string }>(messages: Message[], now: Date): Day<Message>[] {
  const days = new Map<string, Day<Message>>()
  for (const message of messages) {
    const date = toDate(message.created_at)
    const key = date?.toDateString() ?? ''
    const day = days.get(key) ?? { key, label: date ? labelOf(date, now) : '', messages: [] }
    day.messages.push(message)
    days.set(key, day)
  }
  return [...days.values()]
}
