import type { RouteLocationRaw } from 'vue-router'
import { toNumber } from '@/shared/formatters'
import { isRecord } from '@/shared/storedJson'
import type { Tone } from '@/shared/tones'

/** One column of a table, told as data. */
export interface Column<Row> {
  name: string
  label: string
  /** Default: the row's field of the column's name. */
  value?: (row: Row) => unknown
  format?: (value: unknown, row: Row) => string
  /** Right-aligned, tabular figures, sorted as numbers. */
  num?: boolean
  align?: 'left' | 'center' | 'right'
  tone?: (value: unknown, row: Row) => Tone | undefined
  to?: (row: Row) => RouteLocationRaw | undefined
  sortable?: boolean
  /** `false` leaves it out of the cards on phones. */
  phone?: boolean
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

export interface Sorting {
  by: string
  descending: boolean
}

const texts = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

/** Sorted copies only; numbers that arrive as texts sort as numbers, and missing values stand last either way. */
export function sortedRows<Row extends object>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  sorting?: Sorting,
) {
  const column = columns.find(({ name }) => name === sorting?.by)
  if (!column || !sorting) return rows
  const direction = sorting.descending ? -1 : 1
  const keyed = rows.map((row) => {
    const value = cellValue(column, row)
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
