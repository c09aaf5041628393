import type { IpJourney } from '@/types/ipJourney'
import { groupBy } from '../groupBy'
import type { Activity } from './visits'

export interface Journey {
  visitor: Activity['visitor']
  /** Latest first. */
  visits: Activity[]
}

/** The visits by address; the address that was last seen comes first. */
export const journeysIn = (visits: readonly Activity[]): Journey[] =>
  groupBy(visits, ({ visitor }) => visitor).map(([visitor, visits]) => ({ visitor, visits }))

export function toIpJourney({ visitor: { id, ip, person, place, source, agent }, visits }: Journey): IpJourney {
  const events = visits.toReversed().map(({ at, path, data }, step) => ({
    visited_at: new Date(at).toISOString(),
    method: 'GET',
    path,
    referer: typeof data?.referrer === 'string' ? data.referrer : step ? null : source,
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
