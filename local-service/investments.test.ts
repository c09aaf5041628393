import { expect, it } from 'vitest'
import type { AdminPlanDetailAnswer, InvestmentPayout, InvestmentStats, InvestmentSummary } from '@/types/investment'
import { startService, type RunningService } from './runningService'

/** Returns a function that sends requests as one of the demo accounts. */
const as = (running: RunningService, label: Parameters<RunningService['tokenOf']>[0]) => {
  const token = running.tokenOf(label)
  return async <Data>(verb: string, path: string, body?: object) => {
    const answer = await running.send<{ data: Data; message?: string }>(verb, `/api/v1${path}`, token, body)
    return { ...answer.body, status: answer.status }
  }
}

const add = (amounts: unknown[]) => amounts.reduce<number>((sum, amount) => sum + Number(amount), 0)

it('follows every rupee of a live plan from the seat to the wallet', async () => {
  const running = await startService()
  const staff = as(running, 'Administrator')
  const buyer = as(running, 'Enterprise trader')
  const { data: accounts } = await staff<{ id: number }[]>('GET', '/admin/investment-accounts')
  const created = await staff<AdminPlanDetailAnswer>('POST', '/admin/investment-plans', {
    name: 'Pool',
    is_paper: false,
    seat_count: 6,
    seat_cost: 5_000,
    investment_admin_account_id: accounts[0]?.id,
    bot_config: { name: 'Pool', enableMarkets: 'nifty_50,sensex', allowedLot: 2, minProfitPercentage: '' },
  })
  const path = `/investment-plans/${created.data.plan?.id}`
  expect((await buyer('POST', `${path}/purchase`, { seat_count: 2 })).status).toBe(404)
  await staff('POST', `/admin${path}/publish`)

  const { data: bought } = await buyer<{ checkout_url: string }>('POST', `${path}/purchase`, { seat_count: 2 })
  expect((await buyer('GET', path)).data).toMatchObject({ plan: { filled_seats: 0, pending_seats_count: 2 } })
  expect((await buyer('POST', `${path}/purchase`, { seat_count: 5 })).message).toBe('Only 4 seats are left.')
  const order = new URL(bought.checkout_url).search
  expect((await running.send('GET', `/auth/seats/paid${order}`)).status).toBe(302)
  await running.send('GET', `/auth/seats/paid${order}`)
  expect((await buyer('GET', path)).data).toMatchObject({
    plan: { filled_seats: 2, pending_seats_count: 0 },
    user_seat: { seat_count: 2, amount_paid: 10_000, status: 'pending' },
  })

  await staff('POST', `/admin${path}/deploy`, { fill_with_admin_seats: true })
  running.pass(3_600)
  const { data: paid } = await staff<{ payouts: InvestmentPayout[] }>('POST', `/admin${path}/payouts/initiate`)
  const own = paid.payouts.find(({ user_seat_count }) => user_seat_count === 2)
  expect(add(paid.payouts.map(({ user_share }) => user_share))).toBeCloseTo(Number(own?.total_plan_pnl), 1)
  expect(Number(own?.user_share)).toBeCloseTo(Number(own?.total_plan_pnl) / 3, 2)

  const withdraw = () => buyer('POST', `/my-investments/payouts/${own?.id}/withdraw`)
  const before = (await buyer<InvestmentSummary>('GET', '/my-investments')).data.stats?.pending_payouts
  expect((await withdraw()).status).toBe(200)
  expect((await withdraw()).status).toBe(422)
  const after = (await buyer<InvestmentSummary>('GET', '/my-investments')).data.stats?.pending_payouts
  expect(Number(before) - Number(after)).toBeCloseTo(Number(own?.user_share), 2)
  const wallet = await running.call<{ data: { investment_payouts: { recent: object[] } } }>(
    running.tokenOf('Enterprise trader'),
    'users',
    'getWalletUsageAndBalances',
  )
  expect(wallet.body.data.investment_payouts.recent[0]).toMatchObject({ net_user_share: own?.net_user_share })
  await running.stop()
})

it('tells investors the same sums as staff, refunds a cancelled plan, and shows holders its bots but not their switches', async () => {
  const running = await startService()
  const staff = as(running, 'Administrator')
  const trader = as(running, 'Trader')
  const { data: mine } = await trader<Required<InvestmentSummary>>('GET', '/my-investments')
  expect(mine.stats.net_pnl).not.toBe(0)
  expect(add(Object.values(mine.bot_user_pnls))).toBeCloseTo(mine.stats.net_pnl, 2)
  expect(add(Object.values(mine.plan_stats).map(({ total_pnl }) => total_pnl))).toBeCloseTo(mine.stats.net_pnl, 2)

  const botId = Number(Object.keys(mine.bot_pnls)[0])
  const token = running.tokenOf('Trader')
  const ask = (method: string, data: object) =>
    running.call<{ data: unknown }>(token, 'bot', method, { data: { botId, ...data } })
  expect((await ask('botShow', {})).body.data).toMatchObject({ netProfitAndLoss: mine.bot_pnls[botId] })
  expect((await ask('botQuickAction', { action: 'reset_all_trades' })).status).toBe(404)
  const [trade] = (await ask('botTrades', {})).body.data as { id: number }[]
  const onTrade = (method: string, data: object) => running.call(running.tokenOf('Trader'), 'trade', method, { data })
  expect((await onTrade('tradeView', { id: trade?.id })).status).toBe(200)
  expect((await onTrade('closeSingleTrade', { tradeId: trade?.id })).status).toBe(404)

  const { data: stats } = await staff<InvestmentStats>('GET', '/admin/investment-plans/stats')
  const { data: plans } = await staff<{ plans: { id: number; status: string }[]; stats: object }>(
    'GET',
    '/admin/investment-plans',
  )
  expect(stats.total_plans).toBe(plans.plans.length)
  expect(stats.total_pnl).toBeCloseTo(add(Object.values(plans.stats).map(({ total_pnl }) => total_pnl)), 2)
  const { id } = plans.plans.findLast(({ status }) => status === 'open') ?? {}
  expect((await staff<AdminPlanDetailAnswer>('POST', `/admin/investment-plans/${id}/cancel`)).data.plan).toMatchObject({
    status: 'cancelled',
    filled_seats: 0,
    seats: expect.arrayContaining([expect.objectContaining({ status: 'refunded' })]),
  })
  expect((await trader('GET', '/admin/investment-plans')).status).toBe(403)
  await running.stop()
})
