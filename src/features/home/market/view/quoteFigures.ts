import { marketKeyOf } from '@/shared/catalogues/markets'
import { formatPercent, percentOf, toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { MarketKey, MarketQuote } from '@/types/market'
import { changeText, priceText } from '../contracts/texts'

/** Finds the market's quote in the snapshot, where some entries are no quotes. */
export const quoteIn = (quotes: readonly (MarketQuote | string)[] | null | undefined, key: MarketKey) =>
  quotes?.find(
    (quote): quote is MarketQuote =>
      typeof quote === 'object' && quote !== null && marketKeyOf(quote.label) === key && hasNumbers(quote),
  )

const hasNumbers = ({ ltp, netChange }: MarketQuote) =>
  !Number.isNaN(toNumber(ltp, NaN)) && !Number.isNaN(toNumber(netChange, NaN))

/** An index that stands still counts as falling. */
const directionOf = ({ netChange }: MarketQuote): Tone => (toNumber(netChange) > 0 ? 'profit' : 'loss')

export function quoteFigures(quote: MarketQuote) {
  const level = toNumber(quote.ltp)
  const change = toNumber(quote.netChange)
  const high = toNumber(quote.dayHigh)
  const low = toNumber(quote.dayLow)
  const isRange = high !== 0 && low !== 0 && high > low
  const within = Math.min(high, Math.max(low, level)) - low
  return {
    price: priceText(level),
    /** The change in points, and as a share of the present level. */
    change: `${changeText(change)} (${level ? formatPercent((change * 100) / level, { sign: 'always' }) : '0.00%'})`,
    tone: directionOf(quote),
    /** Where the level stands between the day's low and high, in percent. */
    placeInDay: isRange ? Math.round(percentOf(within, high - low)) : 0,
  }
}
