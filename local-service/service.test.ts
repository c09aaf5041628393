import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Bot, BotListStats } from '@/types/bot'
import type { AccountSnapshot } from '@/types/snapshot'
import type { Trade, TradeListStats } from '@/types/trade'
import type { UserRecord } from '@/types/user'
import { connect, startService, type RunningService } from './runningService'
import { notify } from './world/notices'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Trader')
})
afterEach(() => running.stop())

const sum = (amounts: unknown[]) => amounts.reduce((total: number, amount) => total + Number(amount), 0)

interface Trades {
  data: Trade[]
  meta: { total: number; stats: TradeListStats }
}

const openTrades = async () =>
  (await running.call<Trades>(token, 'trade', 'tradeList', { tradeStatus: 'open', perPage: 2000 })).body
const botList = async (args = {}) =>
  (await running.call<{ data: Bot[]; meta: { stats: BotListStats } }>(token, 'bot', 'botList', args)).body
const snapshot = async () => (await running.call<{ data: AccountSnapshot }>(token, 'users', 'getDashboard')).body.data

/** Compares today's result and the open positions between all answers that hold them. */
async function expectSumsToAgree() {
  const [open, bots, account, today, report] = await Promise.all([
    openTrades(),
    botList({ for: 'today' }),
    snapshot(),
    running.call<Trades>(token, 'trade', 'tradeList', { for: 'today' }),
    running.send<{ chartData: { dailyPnl: { pnl: number }[] } }>('GET', '/api/v1/reports/daily-pnl', token),
  ])
  const { unbooked } = account.dashboardStrip?.overall ?? {}
  const net = Number(account.dashboardStrip?.today?.net?.totalPnL)

  expect(unbooked?.totalPnL).toBeCloseTo(sum(open.data.map(({ totalPNL }) => totalPNL)), 2)
  expect(unbooked?.totalTrades).toBe(open.data.length)
  expect(account.totalOpenTrades).toBe(open.data.length)
  expect(sum((account.openTradesByMarket ?? []).map(({ count }) => count))).toBe(open.data.length)
  expect(sum(bots.data.map(({ openTradeCount }) => openTradeCount))).toBe(open.data.length)

  expect(sum(bots.data.map(({ netProfitAndLoss }) => netProfitAndLoss))).toBeCloseTo(net, 2)
  expect(bots.meta.stats.totalPnl).toBeCloseTo(net, 2)
  expect(today.body.meta.stats.totalPnl).toBeCloseTo(net, 2)
  expect(report.body.chartData.dailyPnl.at(-1)?.pnl).toBeCloseTo(net, 2)
  expect(account.todayTotalTrades).toBe(today.body.meta.total)
  expect(account.botsCount).toBe(bots.data.length)
  return { open: open.data, net }
}

describe('the world', () => {
  it('shows staff what it shows the users themselves, and counts everybody once', async () => {
    const admin = running.tokenOf('Administrator')
    interface Users {
      data: UserRecord[]
      meta: { total: number }
    }
    const users = async (args: object) => (await running.call<Users>(admin, 'admin', 'userList', args)).body
    const [own] = (await users({ search: 'trader@', per_page: 5 })).data
    const { body: trades } = await running.call<Trades>(token, 'trade', 'tradeList')
    expect(own?.botStats?.totalBots).toBe((await botList()).data.length)
    expect(own?.tradeStats).toMatchObject({ totalTrades: trades.meta.total })
    expect(Number(own?.tradeStats?.totalPnL)).toBeCloseTo(Number(trades.meta.stats.totalPnl), 2)

    const totals = await Promise.all(
      [{}, { locked: true }, { locked: false }].map(
        async (filter) => (await users({ ...filter, per_page: 1 })).meta.total,
      ),
    )
    expect(totals[0]).toBeGreaterThan(5_000)
    expect(totals[0]).toBe(Number(totals[1]) + Number(totals[2]))
  })

  it.each([
    [{ for: 'yesterday' }, 'Yesterday'],
    [{ for: 'last_7_trading_days' }, 'Last 7 trading days'],
    [{}, 'Overall'],
    [{ from: '2026-03-02', to: '2026-03-05' }, '02 Mar 2026 – 05 Mar 2026'],
    [{ from: '2026-03-05', to: '2026-03-05' }, '05 Mar 2026'],
    [{ from: '2026-03-05' }, 'Since 05 Mar 2026'],
  ])('names the period %o of the bots’ figures', async (period, label) => {
    expect((await botList(period)).data[0]?.dataPeriodLabel).toBe(label)
  })

  it('gives the same sums everywhere, whatever happens', async () => {
    const before = await expectSumsToAgree()

    running.pass(90)
    const moved = await expectSumsToAgree()
    expect(moved.net).not.toBe(before.net)

    const [first, ...others] = moved.open
    await running.call(token, 'trade', 'closeSingleTrade', { data: { tradeId: first?.id } })
    const tradeIds = others.slice(0, 3).map(({ id }) => id)
    const closed = await running.call<{ result: object }>(token, 'trade', 'bulkCloseTrades', { data: { tradeIds } })
    const total_pnl = sum(others.slice(0, 3).map(({ totalPNL }) => totalPNL))
    expect(closed.body.result).toEqual({ closed_count: 3, total_pnl: expect.closeTo(total_pnl, 2) })
    const afterClosing = await expectSumsToAgree()
    expect(afterClosing.open).toHaveLength(moved.open.length - 4)
    expect(afterClosing.net).toBeCloseTo(moved.net, 2)

    await running.call(token, 'bot', 'saveBot', { data: { name: 'Fresh', enableMarkets: 'sensex', status: true } })
    running.pass(600)
    await expectSumsToAgree()
    const fresh = (await botList()).data.find(({ name }) => name === 'Fresh')
    expect(fresh?.tradeCount).toBeGreaterThan(0)

    await running.call(token, 'bot', 'deleteBot', { data: { id: fresh?.id, confirm: 'Fresh' } })
    await expectSumsToAgree()
  })

  it('gives the same sums to a user with bots on the enterprise server', async () => {
    token = running.tokenOf('Enterprise trader')
    expect((await expectSumsToAgree()).open.length).toBeGreaterThan(0)
    const enterprise = await running.call<{ data: Bot[] }>(token, 'enterprise-bot', 'botList')
    expect((await botList()).data).toEqual(expect.arrayContaining(enterprise.body.data))
  })

  it('is the same for the same seed and clock, however often it was asked', async () => {
    const other = await startService()
    for (let second = 0; second < 600; second += 7) running.pass(7)
    other.pass(602)
    const theirs = await other.call<Trades>(other.tokenOf('Trader'), 'trade', 'tradeList', { tradeStatus: 'open' })
    const ours = await running.call<Trades>(token, 'trade', 'tradeList', { tradeStatus: 'open' })
    expect(ours.body.data.length).toBeGreaterThan(0)
    expect(ours.body).toEqual(theirs.body)
    await other.stop()
  })

  it('can be as large as a busy account', async () => {
    const busy = await startService({ size: { bots: 300, openPositions: 1000, historyDays: 2 } })
    const account = await busy.call<{ data: AccountSnapshot }>(busy.tokenOf('Trader'), 'users', 'getDashboard')
    expect(account.body.data).toMatchObject({ botsCount: 300, totalOpenTrades: 1000 })
    await busy.stop()
  })
})

describe('remote calls', () => {
  it('are answered only in the form that the method takes', async () => {
    const [bot] = (await botList()).data
    const nested = await running.call<{ data: Bot }>(token, 'bot', 'botShow', { data: { botId: bot?.id } })
    expect(nested.body.data.id).toBe(bot?.id)
    expect((await running.call(token, 'bot', 'botShow', { botId: bot?.id })).status).toBe(400)
    expect((await running.call(token, 'bot', 'botList', { data: { for: 'today' } })).status).toBe(400)
  })

  it('name an unknown method, and take no inherited name for a method', async () => {
    const unknown = await running.call<{ message: string }>(token, 'bot', 'fly')
    expect(unknown).toMatchObject({ status: 404, body: { message: expect.stringContaining('"fly"') } })
    expect((await running.call(token, 'bot', 'constructor')).status).toBe(404)
  })

  it('refuse bots beyond the plan, and steps on what belongs to others', async () => {
    const newcomer = running.tokenOf('New user')
    const create = (name: string) =>
      running.call<{ code?: string }>(newcomer, 'bot', 'saveBot', { data: { name, enableMarkets: 'nifty_50' } })
    expect(await create('paper trading bot')).toMatchObject({
      status: 422,
      body: { errors: { name: [expect.any(String)] } },
    })
    // The first of the two bots on the free plan was made at the sign-up.
    expect((await create('Two')).status).toBe(200)
    expect(await create('Three')).toMatchObject({ status: 403, body: { code: 'BOT_LIMIT_REACHED' } })

    const [bot] = (await botList()).data
    const [trade] = (await openTrades()).data
    expect((await running.call(newcomer, 'bot', 'saveBot', { data: { id: bot?.id, status: false } })).status).toBe(404)
    expect((await running.call(newcomer, 'trade', 'closeSingleTrade', { data: { tradeId: trade?.id } })).status).toBe(
      404,
    )
    expect((await running.call(newcomer, 'admin', 'userList')).status).toBe(403)
  })

  it('refuse settings out of bounds, and leave the bot as it was', async () => {
    const [bot] = (await botList()).data
    const data = { id: bot?.id, name: 'Changed', maxHedge: 0, maxBudgetPerScript: 300_000, allowedLot: 2 }
    const refused = await running.call<{ errors: object }>(token, 'bot', 'saveBot', { data })
    expect(refused.status).toBe(422)
    expect(Object.keys(refused.body.errors).sort()).toEqual(['maxBudgetPerScript', 'maxHedge'])
    expect((await botList()).data[0]).toEqual(bot)
  })

  it('misbehave when told to, and only then', async () => {
    running.service.behave({
      fail: { botList: { status: 503, body: { message: 'Busy' } }, '/v1/user': { status: 500 } },
    })
    expect(await running.call(token, 'bot', 'botList')).toEqual({ status: 503, body: { message: 'Busy' } })
    expect((await running.send('GET', '/api/v1/user', token)).status).toBe(500)
    expect((await running.call(token, 'users', 'getPlan')).status).toBe(200)
    running.service.behave()
    expect((await running.call(token, 'bot', 'botList')).status).toBe(200)
  })

  it('leave everything else to the page', async () => {
    expect((await running.send('GET', '/bots')).status).toBe(418)
    expect((await running.send('HEAD', '/app/123')).status).toBe(200)
  })
})

describe('channels', () => {
  it('send live figures and news to their owner alone', async () => {
    const client = await connect(running, token)
    const subscribe = async (channel: string) => {
      const { auth } = (await client.authorise(channel)).body
      client.tell('pusher:subscribe', { channel, auth })
      await client.next('pusher_internal:subscription_succeeded')
    }
    await subscribe('private-trades.open.11')
    await subscribe('private-user.11')

    running.pass(1)
    const { trade } = await client.next<{ trade: Trade }>('trade.updated')
    expect((await openTrades()).data).toContainEqual(trade)

    await running.call(token, 'trade', 'closeSingleTrade', { data: { tradeId: trade.id } })
    expect((await client.next<{ trade: Trade }>('trade.closed')).trade).toMatchObject({
      id: trade.id,
      isOrderClosed: true,
    })

    notify(running.service.world, 2, { title: 'For the administrator', message: '', channel_type: 'bot' })
    notify(running.service.world, 11, { title: 'For you', message: '', channel_type: 'bot' })
    expect(await client.next('notification.created')).toMatchObject({ notification: { title: 'For you' } })

    running.service.dropConnections()
    await client.closed
  })

  it('go on moving after one of the servers that share the service has closed', async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    const advance = vi.spyOn(running.service.world, 'advance')
    await connect(running, token)
    running.service.close()
    await connect(running, token)
    vi.advanceTimersByTime(1000)
    vi.useRealTimers()
    expect(advance).toHaveBeenCalledOnce()
  })

  it.each(['private-user.2', 'private-trades.open.2', 'private-support.conversation.1', 'private-anything.11'])(
    'refuse %s to a stranger',
    async (channel) => {
      const client = await connect(running, token)
      expect((await client.authorise(channel)).status).toBe(403)
      const { auth } = (await client.authorise('private-user.11')).body
      client.tell('pusher:subscribe', { channel, auth })
      expect(await client.next('pusher:subscription_error')).toMatchObject({ status: 401 })
    },
  )
})
