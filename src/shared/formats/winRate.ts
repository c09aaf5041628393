import type { PnlBucket } from '@/types/snapshot'
import { percentOf, toNumber } from './formatters'
import { gradeOf, type Tone } from './tones'

/** The win rate in percent. Where the service sends none, the counts of won and lost trades give it. */
export function winRateOf({ win_rate, positiveTradeCount, negativeTradeCount }: Partial<PnlBucket>): number {
  const wins = toNumber(positiveTradeCount)
  const decided = wins + toNumber(negativeTradeCount)
  return toNumber(win_rate, percentOf(wins, decided))
}

/** The colour of a win rate: good from half of the trades up, and none for a rate of 0. */
export const winRateTone = (rate: number): Tone =>
  gradeOf<Tone>(rate, [
    [50, 'profit'],
    [Number.MIN_VALUE, 'warn'],
  ]) ?? 'neutral'
