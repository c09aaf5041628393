/** A market's colour, wherever it is drawn or named. */
export const MARKET_COLORS: Partial<Record<string, string>> = {
  bank_nifty: '#22c55e',
  nifty: '#60a5fa',
  sensex: '#f59e0b',
  fusion: '#a78bfa',
}
export const OTHER_MARKET = '#64748b'

/** What the report's markets are called elsewhere. Several together have no list of trades. */
export const TRADED_MARKETS: Partial<Record<string, string>> = {
  nifty: 'nifty_50',
  bank_nifty: 'bank_nifty',
  sensex: 'sensex',
}
