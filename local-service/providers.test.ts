import { afterEach, beforeEach, expect, it } from 'vitest'
import { startService, type RunningService } from './runningService'

let running: RunningService
beforeEach(async () => (running = await startService()))
afterEach(() => running.stop())

it('keeps a provider’s secrets as they were typed, and shows only masks of them, and only to staff', async () => {
  const ask = (method: string, data?: object, account: 'Administrator' | 'Trader' = 'Administrator') =>
    running.call<{ data?: Record<string, unknown> }>(running.tokenOf(account), 'admin', method, data && { data })
  await ask('adminProviderZelvoConfigUpdate', { api_key: ' zlv_live_brand-new ' })
  expect(running.service.world.providers.zelvo.secrets.api_key).toBe(' zlv_live_brand-new ')
  const { body } = await ask('adminProviderZelvoConfig')
  expect(JSON.stringify(body)).not.toContain('brand-new')
  expect(body.data?.ZELVO_API_KEY_masked).toMatch(/^•+/)

  await ask('adminProviderZelvoConfigUpdate', { api_key: '' })
  expect((await ask('adminProviderZelvoConfig')).body.data).toMatchObject({ ZELVO_API_KEY_masked: '', mode: '' })
  expect((await ask('adminProviderZelvoStatus')).body.data).toMatchObject({ ready: false })

  expect((await ask('adminProviderUpiConfigUpdate', { enabled: true, upi_id: 'no id' })).status).toBe(422)
  expect((await ask('adminProviderCreemConfig', undefined, 'Trader')).status).toBe(403)
})
