import { isRecord } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { ReportPayload } from '@/types/report'

/** The answer for any report: figures, and lists to draw. Some reports have further fields. */
export interface ReportAnswer extends ReportPayload {
  summary: ReportPayload
  chartData: ReportPayload
}

const recordIn = (value: unknown): ReportPayload => (isRecord(value) ? value : {})

export function answerOf(payload: object): ReportAnswer {
  const { summary, chartData, ...rest } = recordIn(payload)
  return { ...rest, summary: recordIn(summary), chartData: recordIn(chartData) }
}

type Shape = Record<string, string | number>

/**
 * Brings a record into the form of an example. Numbers may have come as texts, and the example's values stand in for
 * missing ones.
 */
export function like<Row extends Shape>(example: Row, value: unknown): Row {
  const given = recordIn(value)
  const fields = Object.entries(example).map(([name, usual]) => [
    name,
    typeof usual === 'number' ? toNumber(given[name], usual) : String(given[name] ?? usual),
  ])
  return { ...example, ...Object.fromEntries(fields) }
}

/** Like `like`, for each row of a list. Anything that isn't a list has no rows. */
export const rowsLike = <Row extends Shape>(example: Row, list: unknown): Row[] =>
  Array.isArray(list) ? list.filter(isRecord).map((row) => like(example, row)) : []
