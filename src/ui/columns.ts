import type { RouteLocationRaw } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Sorting } from '@/shared/loads/usePagedList'

/** A column of a table, described as data. */
export interface Column<Row> {
  name: string
  label: string
  /** Unless a function is given, the value is the row's field of the column's name. */
  value?: (row: Row) => unknown
  format?: (value: unknown, row: Row) => string
  /** Whether texts stay in one line, for those that are read as one. */
  whole?: boolean
  /** Whether the column holds figures, which are aligned right and sorted as numbers. */
  num?: boolean
  align?: 'left' | 'center' | 'right'
  /** Whether the column is bold, as for the row's result. */
  strong?: boolean
  tone?: (value: unknown, row: Row) => Tone | undefined
  to?: (row: Row) => RouteLocationRaw | undefined
  /**
   * Whether the table can be sorted by the column. A text names what to sort by instead: a field of the row, or a key
   * of the service's.
   */
  sortable?: boolean | string
  /** Explains the column to whoever hovers over the mark in its head. */
  hint?: string
  /** A second, smaller line in the cell. */
  caption?: (row: Row) => string | null | undefined
  /**
   * Whether the column tells which row it is: it heads the card on phones and stays in sight in a wide table. If no
   * column is marked so, the first one does this.
   */
  isTitle?: boolean
  /**
   * Whether people look for the column first. On middle widths, where a wide table goes on out of sight, such columns
   * stand right behind the title.
   */
  decides?: boolean
  /**
   * `false` leaves the column out of the cards on phones, and `line` gives its long texts a line of their own there.
   */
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

/** Finds the column that tells which row it is. */
export const titleOf = <Row>(columns: readonly Column<Row>[]) => columns.find(({ isTitle }) => isTitle) ?? columns[0]

/** Orders the columns for middle widths. */
export function decidingFirst<Row>(columns: readonly Column<Row>[]): readonly Column<Row>[] {
  const title = titleOf(columns)
  const end = columns.findIndex((column) => column === title) + 1
  const rest = columns.slice(end)
  return [...columns.slice(0, end), ...rest.filter(({ decides }) => decides), ...rest.filter(({ decides }) => !decides)]
}

export const sortKey = <Row>({ sortable, name }: Column<Row>) => (typeof sortable === 'string' ? sortable : name)

export type SortStep = 'ascending' | 'descending' | 'none'

/** Finds what a press on the column's head leads to. Figures begin with the largest. */
export function nextSorting<Row>(column: Column<Row>, present?: Sorting, steps?: readonly SortStep[]) {
  const cycle = steps ?? (column.num ? ['descending', 'ascending'] : ['ascending', 'descending'])
  const by = sortKey(column)
  const now = present?.by === by ? cycle.indexOf(present.descending ? 'descending' : 'ascending') : -1
  const next = cycle[(now + 1) % cycle.length]
  return next === 'none' ? undefined : { by, descending: next === 'descending' }
}

/** Tells screen readers whether and how the table is sorted by the column. */
export function ariaSort<Row>(column: Column<Row>, sorting?: Sorting) {
  if (!column.sortable) return undefined
  if (sorting?.by !== sortKey(column)) return 'none'
  return sorting.descending ? 'descending' : 'ascending'
}

const texts = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

/**
 * Returns the rows in order and leaves the given list as it is. Numbers that arrive as texts sort as numbers, and
 * missing values stand last either way.
 */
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

/** How a table shows its rows. */
export interface TableLook<Row> {
  /** Not needed where the slot `rows` draws the rows. */
  columns?: readonly Column<Row>[]
  rowKey?: string | ((row: Row) => string | number)
  /** Whether the table has room on phones too. It stays a table there, so that its rows can be compared. */
  isNarrow?: boolean
  rowClass?: (row: Row) => string | undefined
  /** Whether the slot `below` tells more about a row, under it. */
  isUnfolded?: (row: Row) => boolean
  /** The name of the last column for screen readers, as its head shows none. */
  actionsName?: string
  /** What presses on a column's head lead to, one after the other. */
  sortSteps?: readonly SortStep[]
  /** Whether the rows of the service's page are sorted here, since the service doesn't sort. */
  sortsPage?: boolean
  /** How pages are chosen, as in `Pager`. */
  pager?: 'numbers' | 'told' | 'few' | 'steps' | 'field'
  /** The page sizes to choose from, where `Infinity` stands for all rows. Without them, the size is fixed. */
  perPageOptions?: number[]
  /** What is shown while there are no rows, as in `LoadState`. */
  emptyIcon?: string
  emptyTitle?: string
  emptyText?: string
  /** Given as `@open`, and called with the row that was clicked. */
  onOpen?: (row: Row) => unknown
}
