import type { PnlBucket } from '@/types/snapshot'
import { percentOf, toNumber } from './formatters'
import { gradeOf, type Tone } from './tones'

/** The win rate in percent. Where the service sends none, it follows from the counts of won and lost trades. */
export function winRateOf({ win_rate, positiveTradeCount, negativeTradeCount }: Partial<PnlBucket>): number {
  const wins = toNumber(positiveTradeCount)
  const decided = wins + toNumber(negativeTradeCount)
  return toNumber(win_rate, percentOf(wins, decided))
}

export const winRateTone = (rate: number): Tone =>
  gradeOf<Tone>(rate, [
    [50, 'profit'],
    [Number.MIN_VALUE, 'warn'],
  ]) ?? 'neutral'
