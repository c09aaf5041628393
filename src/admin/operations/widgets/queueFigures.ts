import { formatPercent, toNumber } from '@/shared/formats/formatters'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { QueueRow } from '@/types/queueWorkload'

/** The number of worker processes in force. */
export const workersOf = ({ worker_config, configured_worker_instances }: QueueRow) =>
  worker_config?.effective_instances ?? configured_worker_instances

export const useText = (percent: unknown) => formatPercent(percent, { decimals: 1 })

/** Writes a size in megabytes as "512 MB" or "1.50 GB". */
export function memoryText(megabytes: unknown): string {
  const size = toNumber(megabytes, NaN)
  if (Number.isNaN(size)) return '—'
  return size >= 1024 ? `${(size / 1024).toFixed(2)} GB` : `${Math.round(size)} MB`
}

export const processText = (count: unknown) => `${String(count)} ${toNumber(count) === 1 ? 'process' : 'processes'}`

export type Grades = readonly (readonly [above: number, tone: Tone])[]

/** The tone of the first limit that the value lies above. Neutral if there is no such limit, as for a missing value. */
export const loadTone = (value: unknown, grades: Grades): Tone =>
  grades.find(([above]) => toNumber(value) > above)?.[1] ?? 'neutral'

/** The tone for the used share of a machine: a warning from `warnFrom` percent on, and bad from 90. */
export const usageTone = (percent: unknown, warnFrom: number): Tone =>
  gradeOf(percent, [
    [90, 'loss'],
    [warnFrom, 'warn'],
    [-Infinity, 'profit'],
  ] as const) ?? 'neutral'
