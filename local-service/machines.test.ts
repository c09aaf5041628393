import { afterEach, beforeEach, expect, it } from 'vitest'
import type { AllottedUsers } from '@/types/allotment'
import type { Machine, MachineList, SelfUpdateAnswer } from '@/types/machine'
import type { ConnectionsAnswer } from '@/types/machineConnection'
import type { MachineDashboardSnapshot } from '@/types/machineDashboard'
import { startService, type RunningService } from './runningService'
import { accountId } from './world/people'

let running: RunningService
let token: string
beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const ask = async <Answer>(method: string, args: object = {}, resource = 'admin') =>
  (await running.call<{ data: Answer }>(token, resource, method, args)).body.data
const TRADER = accountId('Trader')
const ENTERPRISE = 'orvix-enterprise-1'

const connections = async () =>
  (await running.send<ConnectionsAnswer>('GET', '/api/v1/admin/machine-connections', token)).body

it('connects the listed machines and the trader managers, and loses those that restart or stop', async () => {
  const { machines = [] } = await ask<MachineList>('listMachines', {}, 'machine')
  const statusOf = async (key?: string) =>
    (await connections()).connections?.find(({ machine_key }) => machine_key === key)?.status
  for (const { key, status } of machines) expect(await statusOf(key)).toBe(status ? 'connected' : 'disconnected')

  const [manager] = running.service.world.traderManagers
  expect(await statusOf(manager?.name)).toBe('connected')
  await ask('cloudStop', { trader_manager_id: manager?.id }, 'traderManager')
  expect(await statusOf(manager?.name)).toBe('disconnected')

  await ask('executeCommand', { data: { command: 'app:reboot-machine', options: {} } }, 'command')
  const hub = machines.find(({ isCurrent }: Machine) => isCurrent)
  expect(await statusOf(hub?.key)).toBe('reconnecting')
  expect((await connections()).service_healthy).toBe(false)
  running.pass(30)
  expect(await statusOf(hub?.key)).toBe('connected')
  expect((await connections()).service_healthy).toBe(true)
})

it('gives a user a place on the enterprise machine, and takes it away without touching the hub', async () => {
  const { world } = running.service
  const before = world.botsOf(TRADER)
  const email = 'trader@orvixbot.example'
  const refused = { status: 422, body: { errors: { machine: [expect.stringContaining('no enterprise machine')] } } }
  const onHub = await running.call(token, 'admin', 'enterpriseAllotUser', { machine: 'orvix-hub', email })
  expect(onHub).toMatchObject(refused)

  await ask('enterpriseAllotUser', { machine: ENTERPRISE, email })
  const { allotted_users } = await ask<AllottedUsers>('listEnterpriseAllottedUsers', { machine: ENTERPRISE })
  expect(allotted_users?.[0]).toMatchObject({ user_id: TRADER, bots_count: before.length })
  const again = await running.call(token, 'admin', 'enterpriseAllotUser', { machine: ENTERPRISE, email })
  expect(again).toMatchObject({ status: 422, body: { errors: { user: [expect.stringContaining('already')] } } })

  await ask('enterpriseDisAllotUser', { machine: ENTERPRISE, user_id: TRADER })
  expect(world.botsOf(TRADER)).toEqual(before)
})

it('updates an enterprise machine step by step', async () => {
  const status = () => ask<SelfUpdateAnswer>('enterpriseSelfUpdateStatus', { machine: ENTERPRISE })
  expect(await ask('triggerEnterpriseSelfUpdate', { machine: ENTERPRISE })).toMatchObject({ running: true })
  running.pass(9)
  const { running: isRunning, log } = await status()
  expect(isRunning).toBe(true)
  expect(log?.split('\n').length).toBe(3)
  running.pass(60)
  expect(await status()).toMatchObject({ running: false, exit_code: 0 })
})

it('starts stopped programs again when their supervisor is reloaded', async () => {
  const names = async () => {
    const { hub } = await ask<MachineDashboardSnapshot>('adminMachineDashboard')
    return hub?.supervisor?.filter(({ status }) => status !== 'RUNNING').map(({ name }) => name)
  }
  const stop = { force: true, reason: 'It hangs' }
  await running.send('POST', '/api/v1/admin/supervisor/programs/worker-telegram/stop', token, stop)
  expect(await names()).toEqual([expect.stringContaining('worker-telegram')])
  await ask('adminMachineDashboardReloadSupervisor', { data: { source: 'hub' } })
  expect(await names()).toEqual([])
})

it('serves the pages that stand in for those of a machine', async () => {
  const { machines = [] } = await ask<MachineList>('listMachines', {}, 'machine')
  const pages = machines.flatMap(({ magicLoginUrl, aaPanelLoginUrl }) => [magicLoginUrl, aaPanelLoginUrl])
  const addresses = pages.filter((page) => page != null)
  expect(addresses).not.toEqual([])
  for (const address of addresses) {
    const { pathname, search } = new URL(address)
    expect(await running.send('GET', pathname + search)).toMatchObject({ status: 200 })
  }
})
