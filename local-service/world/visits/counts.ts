import { dayNumber, dayText } from '../calendar'
import { groupBy } from '../groupBy'
import type { World } from '../world'
import { uniqueVisitors, type Activity } from './visits'

/** The groups by size, the largest first. */
export const largest = <Item, Key>(items: readonly Item[], keyOf: (item: Item) => Key, most = 10) =>
  groupBy(items, keyOf)
    .sort(([, one], [, other]) => other.length - one.length)
    .slice(0, most)

/** The items of each of the last `days` days, oldest first. Today is the last one. */
export function byDay<Item>(world: World, items: readonly Item[], days: number, timeOf: (item: Item) => number) {
  const groups = new Map(groupBy(items, (item) => dayNumber(timeOf(item))))
  const today = dayNumber(world.now())
  return Array.from({ length: days }, (_, place) => {
    const day = today - days + 1 + place
    return { day, date: dayText(day), items: groups.get(day) ?? [] }
  })
}

/** The visits from each country, most visits first. */
export const placesIn = (visits: readonly Activity[]) => {
  const placed = visits.filter(({ visitor }) => visitor.place)
  return groupBy(placed, ({ visitor }) => visitor.place?.country_code ?? '')
    .map(([country_code, visits]) => ({
      country_code,
      country: visits[0]?.visitor.place?.country ?? '',
      visits,
      unique_ips: uniqueVisitors(visits),
    }))
    .sort((one, other) => other.visits.length - one.visits.length)
}
