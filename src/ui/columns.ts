import type { RouteLocationRaw } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Sorting } from '@/shared/loads/usePagedList'

/** One column of a table, told as data. */
export interface Column<Row> {
  name: string
  label: string
  /** Default: the row's field of the column's name. */
  value?: (row: Row) => unknown
  format?: (value: unknown, row: Row) => string
  /** Its texts stay in one line, as those that are read as one. */
  whole?: boolean
  /** Right-aligned, tabular figures, sorted as numbers. */
  num?: boolean
  align?: 'left' | 'center' | 'right'
  /** What the row comes to, bold. */
  strong?: boolean
  tone?: (value: unknown, row: Row) => Tone | undefined
  to?: (row: Row) => RouteLocationRaw | undefined
  /** By its own value, or by what has another name: a field of the row, or a key of the service's. */
  sortable?: boolean | string
  /** Explains the head to who points at its mark. */
  hint?: string
  /** A second line, smaller. */
  caption?: (row: Row) => string | null | undefined
  /** Tells which row it is: heads the card on phones, stays in sight in a wide table. Without one the first does. */
  isTitle?: boolean
  /** What people look for first: on middle widths, where a wide table goes on out of sight, it stands right behind the title. */
  decides?: boolean
  /** `false` leaves it out of the cards on phones; long texts get a line of their own there. */
  phone?: false | 'line'
}

export function cellValue<Row extends object>(column: Column<Row>, row: Row): unknown {
  if (column.value) return column.value(row)
  return isRecord(row) ? row[column.name] : undefined
}

export function cellText<Row extends object>(column: Column<Row>, row: Row): string {
  const value = cellValue(column, row)
  if (column.format) return column.format(value, row)
  return value === null || value === undefined || value === '' ? '—' : String(value)
}

export const cellTone = <Row extends object>(column: Column<Row>, row: Row) =>
  column.tone?.(cellValue(column, row), row)

/** The column that tells which row it is. */
export const titleOf = <Row>(columns: readonly Column<Row>[]) => columns.find(({ isTitle }) => isTitle) ?? columns[0]

/** The same columns in the order for middle widths. */
export function decidingFirst<Row>(columns: readonly Column<Row>[]): readonly Column<Row>[] {
  const title = titleOf(columns)
  const end = columns.findIndex((column) => column === title) + 1
  const rest = columns.slice(end)
  return [...columns.slice(0, end), ...rest.filter(({ decides }) => decides), ...rest.filter(({ decides }) => !decides)]
}

export const sortKey = <Row>({ sortable, name }: Column<Row>) => (typeof sortable === 'string' ? sortable : name)

export type SortStep = 'ascending' | 'descending' | 'none'

/** What a press on the column's head leads to. Figures begin with the largest. */
export function nextSorting<Row>(column: Column<Row>, present?: Sorting, steps?: readonly SortStep[]) {
  const cycle = steps ?? (column.num ? ['descending', 'ascending'] : ['ascending', 'descending'])
  const by = sortKey(column)
  const now = present?.by === by ? cycle.indexOf(present.descending ? 'descending' : 'ascending') : -1
  const next = cycle[(now + 1) % cycle.length]
  return next === 'none' ? undefined : { by, descending: next === 'descending' }
}

/** How a column's head tells what its table is sorted by. */
export function ariaSort<Row>(column: Column<Row>, sorting?: Sorting) {
  if (!column.sortable) return undefined
  if (sorting?.by !== sortKey(column)) return 'none'
  return sorting.descending ? 'descending' : 'ascending'
}

const texts = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

/** Sorted copies only; numbers that arrive as texts sort as numbers, and missing values stand last either way. */
export function sortedRows<Row extends object>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  sorting?: Sorting,
) {
  const column = columns.find((one) => sortKey(one) === sorting?.by)
  if (!column || !sorting) return rows
  const valueIn = typeof column.sortable === 'string' ? { name: column.sortable, label: '' } : column
  const direction = sorting.descending ? -1 : 1
  const keyed = rows.map((row) => {
    const value = cellValue(valueIn, row)
    const number = column.num || typeof value === 'number' ? toNumber(value, NaN) : undefined
    return { row, key: number ?? String(value ?? ''), missing: number === undefined ? !value : Number.isNaN(number) }
  })
  keyed.sort((one, other) => {
    if (one.missing || other.missing) return Number(one.missing) - Number(other.missing)
    if (typeof one.key === 'number' && typeof other.key === 'number') return direction * (one.key - other.key)
    return direction * texts.compare(String(one.key), String(other.key))
  })
  return keyed.map(({ row }) => row)
}

/** How a table draws its rows. */
export interface TableLook<Row> {
  /** None where the slot `rows` draws them. */
  columns?: readonly Column<Row>[]
  rowKey?: string | ((row: Row) => string | number)
  /** It has room on phones too, and stays a table there, so that its rows compare. */
  isNarrow?: boolean
  rowClass?: (row: Row) => string | undefined
  /** Whether the slot `below` tells more of a row, under it. */
  isUnfolded?: (row: Row) => boolean
  /** What the last, unlabelled column is called for those who don't see it. */
  actionsName?: string
  /** What presses on one column's head lead to, one after the other. */
  sortSteps?: readonly SortStep[]
  /** The service doesn't sort: the rows of its page are sorted here. */
  sortsPage?: boolean
  /** How pages are chosen, as in `Pager`. */
  pager?: 'numbers' | 'told' | 'few' | 'steps' | 'field'
  /** Offered sizes, `Infinity` for all rows; without them the size is fixed. */
  perPageOptions?: number[]
  /** What stands there while there are no rows, as in `LoadState`. */
  emptyIcon?: string
  emptyTitle?: string
  emptyText?: string
  /** Given as `@open`: what a click on a row does. */
  onOpen?: (row: Row) => unknown
}
