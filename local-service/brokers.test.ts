import { afterEach, beforeEach, expect, it } from 'vitest'
import type { ConnectBrokerResult } from '@/types/broker'
import type { DematAccount, SetupPreview } from '@/types/demateAccount'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 1 } })
  token = running.tokenOf('New trader')
})
afterEach(() => running.stop())

const UPSTOX = 1
const ANGEL_ONE = 3
const upstox = { key: 'app-key-1', secret: 'app-secret-1', provider_uid: '', name: 'Mine', session_meta: {} }
const angelOne = {
  key: 'app-key-1',
  secret: '1234',
  provider_uid: 'D12345',
  name: 'Mine',
  session_meta: { totp_secret: 'JBSWY3DPEHPK3PXP' },
}

const connect = async (provider_id: number, credentials: object, demate_id?: number) =>
  (await running.call<ConnectBrokerResult>(token, 'broker', 'connectBroker', { provider_id, credentials, demate_id }))
    .body
const accounts = async () =>
  (await running.call<{ data: DematAccount[] }>(token, 'demateAccount', 'accountList')).body.data

it('saves an account first and connects it once the broker’s page allows it', async () => {
  expect(await connect(UPSTOX, { ...upstox, secret: '' })).toMatchObject({ success: false })
  expect(await accounts()).toEqual([])

  const saved = await connect(UPSTOX, upstox)
  expect(await accounts()).toMatchObject([{ id: saved.demate_id, name: 'Mine', accessToken: '' }])
  const { body } = await running.call<{ data: SetupPreview }>(token, 'demateAccount', 'redirectUrlPreview', {
    data: { broker: 'upstox', id: saved.demate_id },
  })
  expect(body.data.redirectUrl).not.toBe(saved.redirect_url)
  expect(body.data.orderManagerIps).toHaveLength(2)

  const page = await (await fetch(saved.redirect_url ?? '')).text()
  const allow = /href="([^"]+answer=yes)"/.exec(page)?.[1]?.replaceAll('&amp;', '&')
  await fetch(`http://${running.host}${allow}`, { redirect: 'manual' })
  const [account] = await accounts()
  expect(account?.accessToken && account.demate_provider_id).toBeTruthy()
})

it('keeps stored values that are left blank until the broker changes', async () => {
  const { demate_id } = await connect(UPSTOX, upstox)
  const blank = { ...upstox, key: '', secret: '' }
  expect(await connect(UPSTOX, blank, Number(demate_id))).toMatchObject({ success: true })
  expect(await connect(ANGEL_ONE, blank, Number(demate_id))).toMatchObject({ success: false })
  expect(await connect(ANGEL_ONE, angelOne, Number(demate_id))).toMatchObject({ success: true, demate_id })
  expect(await accounts()).toMatchObject([{ demate_provider_key: 'angel_one', key: 'app-key-1' }])
})

it('signs in by itself only once there is a machine to do it', async () => {
  expect(await connect(ANGEL_ONE, angelOne)).toMatchObject({ provisioning: true })
  running.pass(30)
  const [account] = await accounts()
  expect(await connect(ANGEL_ONE, angelOne, account?.id)).toEqual({ success: true, demate_id: account?.id })
  expect((await accounts())[0]?.accessToken).toBeTruthy()
})
