import type { PagedList } from '@/types/api'
import type { TimeRange } from '@/types/market'
import type { Args } from '../http/args'
import { dayNumber } from '../world/calendar'
import { periodOf, type Period } from '../world/periods'
import { isTimeRange } from '../world/quotes'
import type { World } from '../world/world'

export interface ListRules<Row> {
  /** The texts in which a search looks. */
  searched?: (row: Row) => unknown[]
  /**
   * For each filter of the request, whether a row passes the given value. Filters that the request leaves out restrict
   * nothing.
   */
  filters?: Record<string, (row: Row, value: string) => boolean>
  /** For each order of the request, the value to sort by. Rows of equal value keep their places. */
  orders?: Record<string, (row: Row) => string | number>
}

/** The rows that pass the request's filters and search, in its order. */
export function selected<Row>(rows: readonly Row[], args: Args, rules: ListRules<Row>): Row[] {
  const search = args.text('search')?.toLowerCase() ?? ''
  const isFound = (row: Row) =>
    (rules.searched?.(row) ?? []).some((text) =>
      String(text ?? '')
        .toLowerCase()
        .includes(search),
    )
  const checks = Object.entries(rules.filters ?? {}).flatMap(([key, passes]) => {
    const value = args.text(key)
    return value === null ? [] : [(row: Row) => passes(row, value)]
  })
  const found = rows.filter((row) => checks.every((passes) => passes(row)) && (!search || isFound(row)))

  const rank = rules.orders?.[args.text('sortBy') ?? args.text('sort_by') ?? '']
  if (!rank) return found
  const direction = (args.text('sortOrder') ?? args.text('sort_desc')) === 'asc' ? 1 : -1
  const ranked = found.map((row) => ({ row, rank: rank(row) }))
  ranked.sort((one, other) => direction * compare(one.rank, other.rank))
  return ranked.map(({ row }) => row)
}

const compare = (one: string | number, other: string | number) => (one === other ? 0 : one < other ? -1 : 1)

/** The choices of a picker: rows that fit the typed text, and always the chosen one. */
export function offered<Row extends { id: number }>(rows: Row[], args: Args, searched: (row: Row) => unknown[]): Row[] {
  const chosen = rows.filter(({ id }) => id === args.number('selectedId'))
  return [...new Set([...chosen, ...selected(rows, args, { searched })])].slice(0, args.number('limit') ?? 20)
}

export const periodIn = (world: World, args: Args): Period =>
  periodOf(dayNumber(world.time()), args.text('for'), args.text('from'), args.text('to'))

export function rangeIn(args: Args): TimeRange {
  const asked = args.text('timeRange') ?? ''
  return isTimeRange(asked) ? asked : '15min'
}

/** The requested page of the rows, in the form that all paged answers share. */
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
