/** The colours of the markets, by their keys in the trade report. */
export const MARKET_COLORS: Partial<Record<string, string>> = {
  bank_nifty: '#22c55e',
  nifty: '#60a5fa',
  sensex: '#f59e0b',
  fusion: '#a78bfa',
}
export const OTHER_MARKET_COLOR = '#64748b'

/**
 * The markets' keys elsewhere in the client, by their keys in the trade report. "fusion", several markets together, has
 * no list of trades.
 */
export const TRADED_MARKETS: Partial<Record<string, string>> = {
  nifty: 'nifty_50',
  bank_nifty: 'bank_nifty',
  sensex: 'sensex',
}
