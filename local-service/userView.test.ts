import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CloudDeployAnswer, CloudInstance } from '@/types/cloudServer'
import type { Trade, TradeListStats } from '@/types/trade'
import type { UserRecord } from '@/types/user'
import type { UserViewData } from '@/types/userView'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 1 } })
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

async function ask<Data>(method: string, args: object, resource = 'admin'): Promise<Data> {
  const { status, body } = await running.call<{ data: Data }>(token, resource, method, args)
  expect(status).toBe(200)
  return body.data
}
const view = (userId: number) => ask<UserViewData>('getUserViewData', { userId, for: 'today' })

it('shows one user of thousands with the same figures as the list', async () => {
  const [listed] = await ask<UserRecord[]>('userList', { sortBy: 'totalPnL', sortOrder: 'desc', per_page: 1 })
  const { user, bots, botsCount, overallReport } = await view(listed?.id ?? 0)
  expect(user).toMatchObject(listed ?? {})
  expect(overallReport).toMatchObject({
    totalTrades: listed?.tradeStats?.totalTrades,
    totalPnl: listed?.tradeStats?.totalPnL,
  })
  expect(bots?.length).toEqual(listed?.botStats?.totalBots)
  expect(botsCount).toEqual(listed?.botStats?.totalBots)
  expect(await ask<UserRecord>('getUser', { userId: listed?.id })).toEqual(listed)
})

it('deletes only the trades of the named bots and days', async () => {
  const { bots, report, overallReport } = await view(11)
  const [first, second] = (bots ?? []).map(({ id }) => id)
  const ofBot = async (botId?: number) => {
    const { body } = await running.call<{ data: Trade[]; meta: { stats: TradeListStats } }>(
      token,
      'admin',
      'adminTradesList',
      { botId, per_page: 1 },
    )
    return body.meta.stats.totalTrades
  }
  const ofFirst = await ofBot(first)
  const ofSecond = await ofBot(second)
  const reset = { data: { botId: first, resetType: 'all' } }
  expect(await ask('resetUserBotTrades', reset)).toMatchObject({ deletedCount: ofFirst })
  expect(await ofBot(second)).toBe(ofSecond)
  await ask('deleteUserBotTradesByDate', { data: { userId: 11, botIds: null, startDate: '2026-03-10' } })
  const after = await view(11)
  expect(after.report).toMatchObject({ totalTrades: 0, totalPnl: 0 })
  expect(after.bots?.map(({ maxProfit, minProfit }) => [maxProfit, minProfit])).toEqual(bots?.map(() => [0, 0]))
  expect(Number(after.overallReport?.totalTrades)).toBeLessThan(Number(overallReport?.totalTrades))
  expect(Number(after.overallReport?.totalTrades)).toBeGreaterThan(0)
  expect(Number(report?.totalTrades)).toBeGreaterThan(0)
})

it('takes some seconds until a new server runs', async () => {
  const account = (await view(11)).user.demateAccounts?.[0]?.id
  const wanted = { name: 'om-new', provider: 'vultr', region: 'bom', size: 'vc2-1c-1gb', user_id: 11 }
  const { body } = await running.call(token, 'orderManager', 'cloudDeploy', wanted)
  expect(body).toMatchObject({ errors: { demate_accounts_model_id: ['The user has no such account.'] } })

  const deploy = { ...wanted, demate_accounts_model_id: account }
  const { instance } = await ask<CloudDeployAnswer>('cloudDeploy', deploy, 'orderManager')
  const status = async () => {
    const args = { cloud_instance_id: instance?.id }
    return (await ask<{ cloud_instance: CloudInstance }>('cloudStatus', args, 'orderManager')).cloud_instance.status
  }
  expect(instance?.status).toBe('provisioning')
  expect(await status()).toBe('provisioning')
  expect((await view(11)).orderManagers?.at(-1)).toMatchObject({ name: 'om-new', is_online: false, static_ip: null })
  running.pass(20)
  expect(await status()).toBe('running')
  expect((await view(11)).orderManagers?.at(-1)).toMatchObject({
    is_online: true,
    demate_account_name: "Meera's account",
  })
})
