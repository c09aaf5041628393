import type { PagedList } from '@/types/api'
import type { TimeRange } from '@/types/market'
import type { Args } from '../http/args'
import { dayNumber } from '../world/calendar'
import { periodOf, type Period } from '../world/periods'
import { isTimeRange } from '../world/quotes'
import type { World } from '../world/world'

export type Filter<Row> = (row: Row, value: string | null) => boolean

export const periodIn = (world: World, args: Args): Period =>
  periodOf(dayNumber(world.time()), args.text('for'), args.text('from'), args.text('to'))

export function rangeIn(args: Args): TimeRange {
  const asked = args.text('timeRange') ?? ''
  return isTimeRange(asked) ? asked : '15min'
}

/** The asked page of the rows, in the form that all paged answers share. */
export function pageOf<Row>(rows: Row[], args: Args, largest: number): PagedList<Row> {
  const asked = args.number('perPage') ?? args.number('per_page') ?? 10
  const size = Math.min(largest, Math.max(1, Math.floor(asked)))
  const page = Math.max(1, Math.floor(args.number('page') ?? 1))
  const start = (page - 1) * size
  const data = rows.slice(start, start + size)
  return {
    data,
    meta: {
      current_page: page,
      last_page: Math.max(1, Math.ceil(rows.length / size)),
      per_page: size,
      total: rows.length,
      from: data.length ? start + 1 : null,
      to: data.length ? start + data.length : null,
    },
  }
}
