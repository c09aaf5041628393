import { afterEach, beforeEach, expect, it } from 'vitest'
import type { AdminBotRow, BotFleetSummary, UserChoice } from '@/types/remote/admin/bots'
import type { PagedList } from '@/types/api'
import type { Trade } from '@/types/trade'
import { startService, type RunningService } from './runningService'

let running: RunningService

beforeEach(async () => (running = await startService({ size: { historyDays: 2 } })))
afterEach(() => running.stop())

const ask = async <Body>(method: string, args: object) =>
  (await running.call<Body>(running.tokenOf('Administrator'), 'admin', method, args)).body
const bots = (args: object = {}) => ask<PagedList<AdminBotRow>>('adminBotsList', { per_page: 500, ...args })
const summary = async (args: object) => (await ask<{ data: BotFleetSummary }>('adminBotsSummary', args)).data
const sum = (amounts: unknown[]) => amounts.reduce((total: number, amount) => total + Number(amount), 0)

it.each([{}, { for: 'today', pnlFilter: 'loss' }, { statusFilter: 'false' }, { safeModeFilter: 'true' }])(
  'counts the very bots that it lists for %j',
  async (filters) => {
    const { data, meta } = await bots(filters)
    expect(data.length).toBeGreaterThan(0)
    expect(await summary(filters)).toMatchObject({
      total: meta.total,
      active: data.filter(({ status }) => status).length,
      withOpenTrades: data.filter(({ openTradeCount }) => openTradeCount).length,
    })
    if ('for' in filters) expect(data.every(({ netProfitAndLoss }) => Number(netProfitAndLoss) < 0)).toBe(true)
  },
)

it('gives the same open trades and results as the list of trades', async () => {
  const trades = async (tradeStatus: string) =>
    (await ask<PagedList<Trade>>('adminTradesList', { tradeStatus, per_page: 2_000 })).data
  expect(sum((await bots()).data.map(({ openTradeCount }) => openTradeCount))).toBe((await trades('open')).length)
  const booked = sum((await trades('closed')).map(({ totalPNL }) => totalPNL))
  expect((await summary({})).bookedPnl).toBeCloseTo(booked, 1)
})

it('offers the chosen owner whatever is typed, and lists the bots of anybody who has some', async () => {
  const offered = async (args: object) =>
    (await ask<{ data: UserChoice[] }>('getUsersWithBots', { limit: 3, ...args })).data
  const owner = (await offered({ search: 'sharma' })).find(({ id }) => id > 100_000)
  expect((await offered({ search: 'meera', selectedId: owner?.id })).map(({ id }) => id)).toEqual([owner?.id, 11])
  expect((await bots({ userId: owner?.id })).data[0]).toMatchObject({ userId: owner?.id, userName: owner?.name })
})
