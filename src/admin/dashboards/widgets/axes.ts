import { compactSteps, formatNumber, magnitude, toNumber } from '@/shared/formats/formatters'
import type { ChartAxis } from '@/ui/chart/chart'
import { rowsOf } from '@/shared/answers/rows'

const THOUSANDS = compactSteps({ k: 1 })
/** An axis of counts, such as "999" and "1.2k". */
export const COUNTS: ChartAxis = {
  min: 0,
  whole: true,
  format: (count) => formatNumber(count, { steps: THOUSANDS }),
}

export const numbers = (values?: readonly unknown[] | null) => rowsOf(values).map((value) => toNumber(value))

/** Writes a count with what it counts, such as "1,200 users". */
export const counted = (noun: string) => (count: number) => `${magnitude.fine(count)} ${noun}`
