import type { FrontendErrorReport, StoredErrorReport } from '@/types/system'
import { isoText } from './calendar'
import type { World } from './world'

const MOST = 500

/** Keeps a client's report of an error. A known error is only counted. The latest one stands first. */
export function keepErrorReport({ frontendErrors, now, nextId }: World, report: FrontendErrorReport, userId?: number) {
  const seen = isoText(now())
  const place = frontendErrors.findIndex(({ message, url }) => message === report.message && url === report.url)
  const [known] = place < 0 ? [] : frontendErrors.splice(place, 1)
  frontendErrors.unshift({
    id: known?.id ?? nextId(),
    created_at: known?.created_at ?? seen,
    ...report,
    userId: userId ?? known?.userId,
    count: (known?.count ?? 0) + 1,
    last_seen_at: seen,
  })
  frontendErrors.splice(MOST)
}

export type KeptErrorReport = Omit<StoredErrorReport, 'user'> & { userId?: number }

export function toErrorReport(world: World, { userId, ...report }: KeptErrorReport): StoredErrorReport {
  const person = userId === undefined ? undefined : world.person(userId)
  return { ...report, user: person ? { name: person.name, email: person.email } : null }
}
