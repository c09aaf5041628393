import { isRecord } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { ReportPayload } from '@/types/report'

/** What every report brings: figures, and lists to draw. Some have more beside them. */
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

/** A record in the form of an example: numbers may have come as texts, and the example stands in for what is missing. */
export function like<Row extends Shape>(example: Row, value: unknown): Row {
  const given = recordIn(value)
  const fields = Object.entries(example).map(([name, usual]) => [
    name,
    typeof usual === 'number' ? toNumber(given[name], usual) : String(given[name] ?? usual),
  ])
  return { ...example, ...Object.fromEntries(fields) }
}

/** The same for the rows of a list; what is no list has none. */
export const rowsLike = <Row extends Shape>(example: Row, list: unknown): Row[] =>
  Array.isArray(list) ? list.filter(isRecord).map((row) => like(example, row)) : []
