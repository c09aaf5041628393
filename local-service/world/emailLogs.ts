import type { EmailLogEntry } from '@/types/emailLog'
import { dayNumber, dayText, isoText, sessionEnd, tradingDaysUpTo } from './calendar'
import { chance } from './random'
import type { World } from './world'

const DAYS = 12
const AFTER_CLOSE = 35 * 60_000
const MINUTE = 60_000
/** The share of mails that can't be delivered. */
const FAILS = 0.03

/** All mails that were sent, latest first: the staff's and the service's own reports. */
export const emailLogs = (world: World): EmailLogEntry[] => [
  ...world.sentMails.map(({ id, to, type, at }) => ({
    id,
    user_id: to.id,
    user: to,
    type,
    status: 'sent',
    sent_at: isoText(at),
    created_at: isoText(at),
  })),
  ...dailyReports(world),
]

/** The report that each trader gets after the market has closed, latest first. */
function dailyReports(world: World): EmailLogEntry[] {
  const traders = new Set(world.bots.map(({ userId }) => userId))
  return tradingDaysUpTo(dayNumber(world.time()), DAYS)
    .flatMap((day) => {
      const from = sessionEnd(day) + AFTER_CLOSE
      return from > world.time()
        ? []
        : [...traders].map((userId, place) => ({ userId, day, at: from + place * MINUTE }))
    })
    .map(({ userId, day, at }, place) => {
      const { name, email } = world.person(userId) ?? {}
      const hasFailed = chance(world.seed, userId, day, 71) < FAILS
      return {
        id: place + 1,
        user_id: userId,
        user: { name, email },
        type: 'daily_report',
        reference_date: dayText(day),
        status: hasFailed ? 'failed' : 'sent',
        sent_at: hasFailed ? null : isoText(at + 4_000),
        created_at: isoText(at),
      }
    })
    .reverse()
}
