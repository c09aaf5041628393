import { afterEach, beforeEach, expect, it } from 'vitest'
import type {
  ChartTrade,
  DerivativeDetails,
  MarketContractRow,
  MarketMover,
  MarketOverview,
  MarketSuggestions,
} from '@/types/derivative'
import type { MarketTimeLogSeries } from '@/types/market'
import type { AccountSnapshot } from '@/types/snapshot'
import type { Trade } from '@/types/trade'
import { startService, type RunningService } from './runningService'

type Movers = Record<'gainers' | 'mostTraded', MarketMover[]>

let running: RunningService
let trader: string

beforeEach(async () => {
  running = await startService()
  trader = running.tokenOf('Trader')
})
afterEach(() => running.stop())

const ask = async <T>(method: string, args: object, resource = 'users') =>
  (await running.call<{ data: T }>(trader, resource, method, args)).body.data
const ofMarket = <T>(method: string, args: object = {}) => ask<T>(method, { data: { marketKey: 'nifty_50', ...args } })
const open = (id: unknown) => ask<DerivativeDetails>('getDerivative', { id: String(id) })

it('tells the same level and the same contract prices wherever they are asked for', async () => {
  const [market] = await ask<MarketOverview[]>('getAllMarkets', { data: {} })
  const { market: quotes } = await ask<AccountSnapshot>('getDashboard', {})
  const series = await ask<Record<string, MarketTimeLogSeries>>('getMarketIndexTimeLogs', {
    data: { timeRange: '1hr' },
  })
  expect(quotes?.[0]).toMatchObject({ ltp: market?.ltp, netChange: market?.netChange })
  expect(series.nifty?.timeLogs.at(-1)?.ltp).toBe(market?.ltp)

  const { gainers } = await ofMarket<Movers>('getMarketMovers', { limit: 5 })
  const rows = await ofMarket<MarketContractRow[]>('getMarketDerivativesList', {
    per_page: 25,
    sortBy: 'todayChangePercent',
    sortOrder: 'desc',
  })
  const { derivative } = await open(gainers[0]?.id)
  expect(market?.topGainers).toEqual(gainers)
  expect(rows[0]).toMatchObject({
    id: gainers[0]?.id,
    ltp: gainers[0]?.ltp,
    todayChangePercent: gainers[0]?.gainPercent,
  })
  expect(derivative).toMatchObject({ ltp: gainers[0]?.ltp, todayChange: gainers[0]?.gain })
})

it("counts a contract's trades as the trade list does, and suggests what its own screen says is suggested", async () => {
  const { mostTraded } = await ofMarket<Movers>('getMarketMovers', { limit: 5 })
  const [busiest] = mostTraded
  const { tradeStats } = await open(busiest?.id)
  const trades = await ask<Trade[]>('tradeList', { derivativeId: busiest?.id, perPage: 100 }, 'trade')
  expect(trades.length).toBeGreaterThan(0)
  const [first] = await ofMarket<MarketContractRow[]>('getMarketDerivativesList', {
    sortBy: 'totalTrades',
    sortOrder: 'desc',
  })
  const counts = [busiest, tradeStats, first].map((one) => one?.totalTrades)
  expect(counts).toEqual(counts.map(() => trades.length))

  const marked = await ofMarket<ChartTrade[]>('getMarketTradesForChart')
  const todays = await ask<Trade[]>('tradeList', { for: 'today', botTypeId: 'nifty_50', perPage: 2_000 }, 'trade')
  expect(marked.map(({ id }) => id).sort()).toEqual(todays.map(({ id }) => id).sort())

  const { suggestedIds, suggestedScripts } = await ofMarket<MarketSuggestions>('getMarketSuggestions')
  const { suggestion } = await open(suggestedIds[0])
  expect(suggestedScripts[0]).toMatchObject({ ...suggestion })
  expect((await running.call(trader, 'users', 'getDerivative', { id: '1' })).status).toBe(404)
})
