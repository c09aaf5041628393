import type { IpJourney } from '@/types/ipJourney'
import { groupBy } from '../groupBy'
import type { Activity } from './visits'

export interface Journey {
  visitor: Activity['visitor']
  /** The visitor's visits, latest first. */
  visits: Activity[]
}

/** The visits of each address. The address that was seen last comes first. */
export const journeysIn = (visits: readonly Activity[]): Journey[] =>
  groupBy(visits, ({ visitor }) => visitor).map(([visitor, visits]) => ({ visitor, visits }))

/** The page that led to a visit. The first visit has come from another site, unless the client tells otherwise. */
function referrerOf(data: Activity['data'], step: number, source: string | null): string | null {
  if (typeof data?.referrer === 'string') return data.referrer
  return step === 0 ? source : null
}

export function toIpJourney({ visitor: { id, ip, person, place, source, agent }, visits }: Journey): IpJourney {
  const events = visits.toReversed().map(({ at, path, data }, step) => ({
    visited_at: new Date(at).toISOString(),
    method: 'GET',
    path,
    referer: referrerOf(data, step, source),
    user_agent: agent,
  }))
  return {
    id,
    ip,
    events,
    converted: person !== null,
    user: person && { id: person.id, name: person.name },
    visit_count: events.length,
    first_visit_at: events[0]?.visited_at,
    last_visit_at: events.at(-1)?.visited_at,
    geo_data: place,
  }
}
