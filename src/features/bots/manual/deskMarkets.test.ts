import { expect, it } from 'vitest'
import { DESK_MARKETS, quoteFor } from './deskMarkets'

it('takes the quote of another index for none of its markets', () => {
  const own = ['NIFTY 50', 'Nifty Bank', 'BSE SENSEX']
  const quotes = [...own, 'NIFTY NEXT 50', 'NIFTYNXT50', 'BSE BANKEX'].map((label) => ({ label, ltp: 1, netChange: 0 }))
  expect(DESK_MARKETS.map((market) => quoteFor(market, quotes)?.label)).toEqual(own)
})
