import { marketLabelled } from '@/shared/catalogues/markets'
import type { MarketKey, MarketQuote } from '@/types/market'

export interface DeskMarket {
  key: MarketKey
  /** Shown on switches and tabs. */
  label: string
  /** Shown on the market's chart. */
  name: string
  /** Heads the market's panel, in which its suggestions stand. */
  title: string
  isNamedBy: (label: string) => boolean
}

/** The markets that may be traded by hand, in the order in which the screen shows them. */
export const DESK_MARKETS: readonly DeskMarket[] = [
  {
    key: 'nifty_50',
    label: 'NIFTY',
    name: 'Nifty 50',
    title: 'NIFTY 50',
    // The names of other indices contain "nifty" as well.
    isNamedBy: (label) => label.includes('nifty') && !/bank|fin|mid|next|nxt/.test(label),
  },
  {
    key: 'bank_nifty',
    label: 'BANKNIFTY',
    name: 'Bank Nifty',
    title: 'BANK NIFTY',
    isNamedBy: (label) => /bank(?!ex)/.test(label),
  },
  { key: 'sensex', label: 'SENSEX', name: 'Sensex', title: 'SENSEX', isNamedBy: (label) => label.includes('sensex') },
]

export const allMarkets = (): MarketKey[] => DESK_MARKETS.map(({ key }) => key)

/** Finds the last quote that names the market. The list may hold entries that aren't quotes. */
export function quoteFor({ key, isNamedBy }: DeskMarket, quotes?: readonly (MarketQuote | string)[] | null) {
  return quotes?.findLast(
    (quote): quote is MarketQuote =>
      typeof quote === 'object' &&
      (marketLabelled(quote.label)?.key === key || isNamedBy(String(quote.label).toLowerCase())),
  )
}
