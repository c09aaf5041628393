import { toNumber } from '@/shared/formats/formatters'
import { formatRunTime } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { AnalysisRun } from '@/types/analyses'

export const DEFAULT_MODEL = 'opencode-go/deepseek-v4-flash'

const STATUS_TONES: Record<string, Tone> = { completed: 'profit', processing: 'warn', failed: 'loss' }
export const statusTone = (status: string): Tone =>
  Object.hasOwn(STATUS_TONES, status) ? (STATUS_TONES[status] ?? 'neutral') : 'neutral'

/** What a run took, one after the other; what is unknown or nothing is left out. */
export function costTexts(run: AnalysisRun, tokensText: (count: number) => string): string[] {
  const [time, tokens, cost] = [run.time_consumed_ms, run.token_consumed, run.cost].map((value) => toNumber(value))
  return [
    time ? formatRunTime(time) : '',
    tokens ? `${tokensText(tokens)} tokens` : '',
    cost && cost > 0 ? `$${cost.toFixed(6)}` : '',
  ].filter(Boolean)
}

export const POINT_IN_TIME = {
  day: '2-digit',
  month: 'short',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  hour12: true,
} as const
