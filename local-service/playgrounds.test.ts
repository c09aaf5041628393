import { afterEach, beforeEach, expect, it } from 'vitest'
import type { InstrumentRow, PlaygroundAccount, PlaygroundBot, TradeAnswer } from '@/types/playground'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string
beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const ask = async <Answer>(verb: string, path: string, body?: object) =>
  (await running.send<Answer>(verb, `/api/v1/admin/${path}`, token, body)).body
async function firstScript(playground: string): Promise<string | undefined> {
  const path = `${playground}/derivatives/suggestions?limit=5`
  const { derivatives } = await ask<{ derivatives: InstrumentRow[] }>('GET', path)
  return derivatives.find(({ is_index }) => !is_index)?.script
}

it('keeps every order that was tried, also one that the broker refused', async () => {
  const { accounts } = await ask<{ accounts: PlaygroundAccount[] }>('GET', 'order-manager-playground/accounts')
  const order = {
    demate_account_id: accounts.find(({ is_admin }) => is_admin)?.id,
    derivative_script: await firstScript('order-manager-playground'),
  }
  const place = (more: object) => ask('POST', 'order-manager-playground/execute', { ...order, ...more })
  expect(await place({ order_type: 'MARKET' })).toMatchObject({ success: true, routed_via: 'proxy' })
  expect(await place({ order_type: 'LIMIT', price: 0 })).toMatchObject({ success: false, error_class: 'InvalidPrice' })
  expect(await ask('GET', 'order-manager-playground/history?page=1&per_page=1')).toMatchObject({
    total: 2,
    last_page: 2,
    data: [{ success: false, request_payload: { order_type: 'LIMIT' } }],
  })
})

it('opens a paper trade among those of the bot’s owner, and deletes no other', async () => {
  const playground = 'trade-manager-playground'
  const { bots } = await ask<{ bots: PlaygroundBot[] }>('GET', `${playground}/bots`)
  const bot = bots.find(({ isSafeMode, traderManagerId }) => !isSafeMode && traderManagerId)
  const trade = { bot_id: bot?.id, derivative_script: await firstScript(playground), unit: 1, type: 'buy' }
  const { positions } = running.service.world
  const before = positions.size
  const opened = await ask<TradeAnswer>('POST', `${playground}/open-trade`, trade)
  expect(positions.get(opened.trade?.id ?? 0)).toMatchObject({ isLive: false, bot: { id: bot?.id } })
  const close = () => ask('POST', `${playground}/close-trade`, { trade_id: opened.trade?.id })
  expect(await close()).toMatchObject({ success: true })
  expect(await close()).toMatchObject({ success: false })
  await ask('DELETE', `${playground}/trades`)
  expect(positions.size).toBe(before)
})

it('runs a broker’s call by the method in its body', async () => {
  const call = { method: 'getFunds', account_id: null, params: {} }
  expect(await ask('POST', 'upstox-playground/execute', call)).toMatchObject({ error_class: 'NoAccount' })
  const account_id = running.service.world.brokerAccounts[0]?.id
  expect(await ask('POST', 'upstox-playground/execute', { ...call, account_id })).toMatchObject({ success: true })
})
