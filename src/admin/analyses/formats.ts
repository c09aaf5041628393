import { toNumber } from '@/shared/formats/formatters'
import { formatRunTime } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { AnalysisRun } from '@/types/analyses'

export const DEFAULT_MODEL = 'opencode-go/deepseek-v4-flash'

const STATUS_TONES: Record<string, Tone> = { completed: 'profit', processing: 'warn', failed: 'loss' }
export const statusTone = (status: string): Tone =>
  Object.hasOwn(STATUS_TONES, status) ? (STATUS_TONES[status] ?? 'neutral') : 'neutral'

/** Tells how long a run took, its tokens and its cost. Unknown amounts and zeros are left out. */
export function costTexts(run: AnalysisRun, tokensText: (count: number) => string): string[] {
  const time = toNumber(run.time_consumed_ms)
  const tokens = toNumber(run.token_consumed)
  const cost = toNumber(run.cost)
  return [
    time ? formatRunTime(time) : '',
    tokens ? `${tokensText(tokens)} tokens` : '',
    cost > 0 ? `$${cost.toFixed(6)}` : '',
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
