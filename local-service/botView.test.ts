import { afterEach, beforeEach, expect, it } from 'vitest'
import type { Bot, BotModification } from '@/types/bot'
import type { BotDailyReport, BotTimeLogPoint, MarketDayAnalysis, ProfitabilityBucket } from '@/types/botReports'
import { startService, type RunningService } from './runningService'

let running: RunningService
let trader: string
let bot: number

beforeEach(async () => {
  running = await startService()
  trader = running.tokenOf('Trader')
  bot = running.service.world.botsOf(11)[0]?.id ?? 0
})
afterEach(() => running.stop())

const ask = async <T>(method: string, args: object = {}, token = trader) =>
  (await running.call<{ data: T }>(token, 'bot', method, { data: { botId: bot, ...args } })).body.data
const sum = (amounts: unknown[]) => amounts.reduce((total: number, amount) => total + Number(amount), 0)
const sumOfMarkets = (rows: MarketDayAnalysis['dayOfWeek'] = []) =>
  sum(rows.flatMap(({ markets }) => Object.values(markets ?? {})))

it("splits a bot's result by day, weekday, date and market without losing a rupee", async () => {
  const { netProfitAndLoss } = await ask<Bot>('botShow')
  const net = Number(netProfitAndLoss)
  const totalOf = (rows: { totalProfitAndLoss: number }[]) => sum(rows.map((row) => row.totalProfitAndLoss))
  const markets = await ask<MarketDayAnalysis>('botMarketWiseDayAnalysis')

  expect(totalOf(await ask<BotDailyReport[]>('botDailyReports'))).toBeCloseTo(net, 2)
  expect(totalOf(await ask<ProfitabilityBucket[]>('botDayOfWeekProfitability'))).toBeCloseTo(net, 2)
  expect(totalOf(await ask<ProfitabilityBucket[]>('botMonthDayProfitability'))).toBeCloseTo(net, 2)
  expect(sumOfMarkets(markets.dayOfWeek)).toBeCloseTo(net, 2)
  expect(sumOfMarkets(markets.monthDay)).toBeCloseTo(net, 2)

  const today = await ask<Bot>('botShow', { for: 'today' })
  const line = await ask<BotTimeLogPoint[]>('botTimeLogs', { timeRange: '1hr' })
  expect(line.at(-1)?.profit).toBeCloseTo(Number(today.netProfitAndLoss), 2)
})

it("lets the staff change a user's bot beyond the plan, and tells who changed what", async () => {
  const staff = running.tokenOf('Administrator')
  const botData = { maxBudgetForBotAction: 9_000_000 }
  expect((await running.call(trader, 'bot', 'saveBot', { data: { id: bot, ...botData } })).status).toBe(422)
  expect((await running.call(trader, 'admin', 'updateUserBot', { data: { botId: bot, botData } })).status).toBe(403)
  expect((await running.call(staff, 'admin', 'updateUserBot', { data: { botId: bot, botData } })).status).toBe(200)

  const [change, ...others] = await ask<BotModification[]>('botModifications', { limit: 20 }, staff)
  expect(others).toEqual([])
  expect(change).toMatchObject({
    user_name: 'Arjun Menon',
    changed_fields: ['maxBudgetForBotAction'],
    old_values: { maxBudgetForBotAction: 100_000 },
    new_values: botData,
  })
})

it("shows a user's bot to the staff, and to no other user", async () => {
  const show = (token: string) => running.call(token, 'bot', 'botShow', { data: { botId: bot } })
  expect((await show(running.tokenOf('Administrator'))).status).toBe(200)
  expect((await show(running.tokenOf('Enterprise trader'))).status).toBe(404)
})
