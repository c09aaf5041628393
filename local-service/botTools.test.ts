import { afterEach, beforeEach, expect, it } from 'vitest'
import type { BacktestRun } from '@/types/backtest'
import type { Bot } from '@/types/bot'
import type { BotProcessLog } from '@/types/botLogs'
import type { ManualTradeAnswer, ManualTradeBot, ScriptsByMarket } from '@/types/liveTrading'
import type { AccountSnapshot } from '@/types/snapshot'
import type { Trade } from '@/types/trade'
import { startService, type RunningService } from './runningService'
import { createWorld, USUAL_SIZE } from './world/createWorld'
import { bucketOf } from './world/figures'
import { investedIn } from './world/positions'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Trader')
})
afterEach(() => running.stop())

const desk = async <Answer>(method: string, data?: object) =>
  (await running.call<Answer>(token, 'liveTrading', method, data && { data })).body

it('opens a trade by hand that shows everywhere, and closes it once', async () => {
  const { data: bots } = await desk<{ data: ManualTradeBot[] }>('getManualTradeBots')
  const bot_id = bots[0]?.id
  const { data: scripts } = await desk<{ data: ScriptsByMarket }>('getSuggestedScripts', { markets: ['nifty_50'] })
  const script = scripts.nifty_50?.pe.scripts[0]
  const order = { bot_id, script: script?.script, unit: 1, is_live_trade: false, trade_type: 'sell' }

  const { data: trade } = await desk<ManualTradeAnswer>('openTrade', order)
  expect(trade).toMatchObject({ derivativeName: script?.name, isSell: true, isLive: false, totalInvest: script?.cost })
  const shown = async () => {
    const [own, all, account] = await Promise.all([
      desk<{ data: Trade[] }>('getOpenTrades', { bot_id }),
      running.call<{ data: Trade[] }>(token, 'trade', 'tradeList', { tradeStatus: 'open', perPage: 2000 }),
      running.call<{ data: AccountSnapshot }>(token, 'users', 'getDashboard'),
    ])
    expect(account.body.data.totalOpenTrades).toBe(all.body.data.length)
    return [own.data.length, all.body.data.filter(({ id }) => id === trade?.id).length]
  }
  expect(await shown()).toEqual([1, 1])

  expect(await desk('openTrade', { ...order, unit: 10 })).toEqual({ error: expect.stringContaining('script budget') })
  const closing = { trade_id: trade?.id, is_live_trade: false }
  expect(await desk('closeTrade', closing)).toMatchObject({ data: { isOrderClosed: true } })
  expect(await desk('closeTrade', closing)).toEqual({ error: 'This trade is already closed.' })
  expect(await shown()).toEqual([0, 0])
})

const ownTrades = async (botId = 0, args = {}) =>
  (await running.call<{ data: Trade[] }>(token, 'trade', 'tradeList', { botId, perPage: 2000, ...args })).body.data

it('closes a trade of a bot at its stop loss or profit target, and none that was opened by hand', async () => {
  const { world } = running.service
  const bots = world.botsOf(11).filter(({ status }) => status)
  const [bot] = bots
  const { data: scripts } = await desk<{ data: ScriptsByMarket }>('getSuggestedScripts', { markets: ['nifty_50'] })
  const script = scripts.nifty_50?.ce.scripts[0]?.script
  const order = { bot_id: bot?.id, script, unit: 1, is_live_trade: false, trade_type: 'buy' }
  const { data: byHand } = await desk<ManualTradeAnswer>('openTrade', order)
  const gains = async (botId = 0, tradeStatus = 'open') =>
    (await ownTrades(botId, { tradeStatus }))
      .filter(({ id }) => id !== byHand?.id)
      .map(({ totalPNL, totalInvest }) => (100 * Number(totalPNL)) / Number(totalInvest))

  for (const minutes of [0, 30]) {
    running.pass(60 * minutes)
    const open = (await Promise.all(bots.map(({ id }) => gains(id)))).flat()
    expect(open.length).toBeGreaterThan(3)
    expect(Math.min(...open)).toBeGreaterThan(-8)
    expect(Math.max(...open)).toBeLessThan(18)
  }

  Object.assign(bot ?? {}, { maxHedge: 1, minProfitPercentage: 1, hasPauseNewLotAdd: false })
  running.pass(300)
  expect(await gains(bot?.id)).toEqual([])
  const [left] = await ownTrades(bot?.id, { tradeStatus: 'open' })
  expect(left?.id).toBe(byHand?.id)
  expect(Math.abs(Number(left?.totalPNL))).toBeGreaterThan(Number(left?.totalInvest) / 100)
  const stopped = (await ownTrades(bot?.id, { for: 'today', tradeStatus: 'closed' })).flatMap(({ logs = [] }) => logs)
  expect(stopped.map(({ message }) => message)).toContain('Hard stop loss.')
})

it.each([
  ['stays within its budgets', { maxBudgetPerScript: 5_000, maxBudgetForBotAction: 8_000 }, []],
  [
    'says that it can pay for nothing',
    { maxBudgetPerScript: 1_000, maxBudgetForBotAction: 1_000 },
    ['HasLowBotBudget'],
  ],
])('makes a bot that %s', async (_, budgets, errors) => {
  const settings = { name: 'Small', enableMarkets: 'nifty_50,sensex', allowedLot: 5, safeModeTargetProfit: 0 }
  const { body } = await running.call<{ data: Bot }>(token, 'bot', 'saveBot', {
    data: { ...settings, ...budgets, status: true },
  })
  running.pass(2 * 3600)
  const { body: shown } = await running.call<{ data: Bot }>(token, 'bot', 'botShow', { data: { botId: body.data.id } })
  expect(shown.data.errors).toEqual(errors)
  expect(Number(shown.data.todayPeakBudget)).toBeLessThanOrEqual(budgets.maxBudgetForBotAction)
  const costs = (await ownTrades(body.data.id)).map(({ totalInvest }) => Number(totalInvest))
  expect(costs.length > 5).toBe(!errors.length)
  expect(Math.max(0, ...costs)).toBeLessThanOrEqual(budgets.maxBudgetPerScript)
})

it('pauses a bot at its loss limit, also in a replay, and lets it trade on once it is resumed', async () => {
  const data = { name: 'Careful', enableMarkets: 'nifty_50', safeModeTargetLoss: 300, status: true }
  const { body } = await running.call<{ data: Bot }>(token, 'bot', 'saveBot', { data })
  const botId = body.data.id
  const shown = async () => (await running.call<{ data: Bot }>(token, 'bot', 'botShow', { data: { botId } })).body.data
  running.pass(2 * 3600)
  const paused = await shown()
  expect(paused).toMatchObject({ safeModeConversionType: 'safeModeLoss', openTradeCount: 0 })
  expect(Number(paused.netProfitAndLoss)).toBeLessThanOrEqual(-300)
  expect(Number(paused.netProfitAndLoss)).toBeGreaterThan(-450)

  await running.call(token, 'bot', 'saveBot', { data: { id: botId, hasPauseNewLotAdd: true } })
  running.pass(600)
  expect(Number((await shown()).tradeCount)).toBeGreaterThan(Number(paused.tradeCount))

  const replay = { market_date: '2026-03-09', bot_ids: [botId], bot_every: 93, run_bots: true }
  await running.send('POST', '/api/v1/backtests', token, replay)
  running.pass(60)
  const [run] = (await running.send<{ data: BacktestRun[] }>('GET', '/api/v1/backtests', token)).body.data
  expect(run).toMatchObject({ status_label: 'Completed', result: { open: 0 } })
  expect(Number(run?.result?.booked_pnl)).toBeGreaterThan(-450)
})

it('has given no bot more than its budgets, however many users there are', () => {
  // Bots that may trade twice at the same time, and could pay for either trade alone, are rare: this day has two.
  const world = createWorld({ seed: 7, now: () => Date.parse('2026-12-30T10:05:00+05:30') }, USUAL_SIZE)
  world.crowd()
  for (const bot of world.bots) {
    const own = world.positionsOfBot(bot)
    expect(bucketOf(world, own).peakBudget).toBeLessThanOrEqual(Number(bot.maxBudgetForBotAction))
    expect(Math.max(0, ...own.map(investedIn))).toBeLessThanOrEqual(Number(bot.maxBudgetPerScript))
  }
})

it('logs each opening and closing of a bot’s trades, for its owner and the staff alone', async () => {
  const bot = running.service.world.botsOf(11)[0]
  const ask = (who: string, args = {}) =>
    running.call<{ data: BotProcessLog[] }>(who, 'bot', 'botProcessLogs', { botId: bot?.id, ...args })
  const { body } = await ask(running.tokenOf('Administrator'), { with_events: true, event_type: 'open', per_page: 100 })
  const logged = body.data
    .flatMap(({ trade_events = [] }) => trade_events)
    .filter(({ type }) => type === 'OPEN')
    .map(({ data }) => data?.trade_id)
  const { body: trades } = await running.call<{ data: Trade[] }>(token, 'trade', 'tradeList', {
    botId: bot?.id,
    for: 'today',
  })
  expect(trades.data.length).toBeGreaterThan(0)
  expect(logged).toEqual(expect.arrayContaining(trades.data.map(({ id }) => id)))
  expect((await ask(running.tokenOf('New user'))).status).toBe(404)
})

it('replays a day to its end, and stops and deletes a replay', async () => {
  const list = async () => (await running.send<{ data: BacktestRun[] }>('GET', '/api/v1/backtests', token)).body.data
  const bot_ids = [running.service.world.botsOf(11)[0]?.id]
  const body = { market_date: '2026-03-09', bot_ids, bot_every: 93, run_bots: true }
  const start = () => running.send('POST', '/api/v1/backtests', token, body)

  await start()
  expect((await list())[0]).toMatchObject({ status: 0, result: null, can_stop: true })
  running.pass(12)
  const [halfway] = await list()
  expect(halfway).toMatchObject({ status: 1, progress: { percent: 40 } })
  running.pass(30)
  const [done] = await list()
  expect(done).toMatchObject({ status_label: 'Completed', can_stop: false, result: { open: 0 } })
  expect(done?.result?.trades).toBeGreaterThan(halfway?.result?.trades ?? 0)
  const costs = done?.trades?.map(({ invest }) => Number(invest)) ?? []
  expect(Math.max(...costs)).toBeLessThanOrEqual(20_000)

  await start()
  running.pass(12)
  const [second] = await list()
  expect(second?.trades).toEqual(halfway?.trades)
  const path = `/api/v1/backtests/${second?.id}`
  expect((await running.send('DELETE', path, token)).status).toBe(422)
  expect((await running.send('POST', `${path}/stop`, token, {})).status).toBe(200)
  running.pass(5)
  expect((await list())[0]).toMatchObject({ status_label: 'Stopped' })
  expect((await running.send('DELETE', path, running.tokenOf('New user'))).status).toBe(404)
  expect((await running.send('DELETE', path, token)).status).toBe(200)
  expect((await list()).map(({ id }) => id)).not.toContain(second?.id)
})
