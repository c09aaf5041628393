import { afterEach, beforeEach, expect, it } from 'vitest'
import type { QueueAlerts } from '@/types/queueAlert'
import type { AutoScaleRunResult, QueueWorkload } from '@/types/queueWorkload'
import type { ServiceStatusReport } from '@/types/serviceStatus'
import type { SupervisorStatus } from '@/types/supervisor'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string
beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const ask = async <Answer>(method: string, args: object = { data: {} }) =>
  (await running.call<{ data: Answer }>(token, 'admin', method, args)).body.data
const rowOf = async (key: string) =>
  (await ask<QueueWorkload>('adminQueueWorkersWorkload')).queues.find(({ program_key }) => program_key === key)
const steer = (name: string, action: string, body: object = {}) =>
  running.send<{ message?: string }>('POST', `/api/v1/admin/supervisor/programs/${name}/${action}`, token, body)
const offline = async () => {
  const { body } = await running.send<ServiceStatusReport>('GET', '/api/v1/service-status', token)
  return (body.services ?? []).filter(({ status }) => !status).map(({ key }) => key)
}
const tradesOf = ({ service }: RunningService) => service.world.positions.size
const AFTER_HOURS = 5 * 3600

it('lets the queue of a stopped program grow, which stops trades, until it is started again', async () => {
  running.pass(AFTER_HOURS)
  expect(await offline()).toEqual([])
  expect(await rowOf('child-open')).toMatchObject({ status: true, queue_monitor: { status: 'OK' } })

  expect(await steer('worker-child-open', 'stop')).toMatchObject({ status: 200 })
  const before = tradesOf(running)
  running.pass(600)
  expect(tradesOf(running)).toBe(before)
  expect(await offline()).toEqual(['trading_engine', 'queues'])
  const jammed = await rowOf('child-open')
  expect(jammed).toMatchObject({ status: false, queue_monitor: { status: 'ALERT' } })
  const asked = { per_page: 25, page: 1, for_chart: true, chart_period: '24h', queue_name: 'childOpenQueue' }
  const { items } = await ask<QueueAlerts>('adminQueueMonitorList', asked)
  expect(items[0]).toMatchObject({ queue_name: 'childOpenQueue', data: { worker_count: 0 } })

  await steer('worker-child-open', 'start')
  running.pass(30)
  expect(Number((await rowOf('child-open'))?.pending)).toBeLessThan(Number(jammed?.pending))
  running.pass(900)
  expect(await offline()).toEqual([])
  expect(await rowOf('child-open')).toMatchObject({ status: true, queue_monitor: { status: 'OK' } })
  expect(tradesOf(running)).toBeGreaterThan(before)
})

it('leaves positions open while the program that closes them is stopped, but never overnight', async () => {
  const due = [...running.service.world.positions.values()].find(({ closedAt }) => closedAt === null)
  await steer('worker-child-close', 'stop', { force: true, reason: 'It hangs' })
  running.pass(3600)
  expect(due?.closedAt).toBeNull()
  running.pass(AFTER_HOURS)
  expect(due?.closedAt).not.toBeNull()
})

it('starts and stops programs only outside market hours, unless forced with a reason, and records every try', async () => {
  expect(await steer('worker-default', 'stop')).toMatchObject({ status: 409 })
  expect(await steer('worker-default', 'stop', { force: true })).toMatchObject({ status: 422 })
  expect(await steer('worker-default', 'stop', { force: true, reason: 'It hangs' })).toMatchObject({ status: 200 })
  expect(await steer('worker-default', 'start')).toMatchObject({ status: 409 })
  expect(await steer('nothing', 'start')).toMatchObject({ status: 404 })

  const { body } = await running.send<SupervisorStatus>('GET', '/api/v1/admin/supervisor/programs', token)
  expect(body.market_window.blocked).toBe(true)
  expect(body.recent_actions.map(({ action, status }) => `${action} ${status}`)).toEqual([
    'start blocked',
    'force_stop done',
    'stop blocked',
  ])
  const trader = running.tokenOf('Trader')
  expect(await running.send('GET', '/api/v1/admin/supervisor/programs', trader)).toMatchObject({ status: 403 })
})

it('has the workers follow the jobs that wait, and clears a queue', async () => {
  const { world } = running.service
  await steer('worker-telegram', 'stop', { force: true, reason: 'It hangs' })
  running.pass(120)
  running.pass(AFTER_HOURS)
  await ask('adminQueueWorkersQueueClear', { data: { queue_name: 'telegramQueue' } })
  running.pass(60)
  await steer('worker-telegram', 'start')
  expect(
    await ask<AutoScaleRunResult>('adminQueueWorkerWorkloadAutoScaleRun', { data: { dry_run: true } }),
  ).toMatchObject({
    ran: false,
  })
  await ask('adminQueueWorkerWorkloadAutoScaleConfigUpdate', { data: { ...world.operations.autoScale, enabled: true } })
  running.pass(60)
  const scaled = await rowOf('telegram')
  expect(Number(scaled?.worker_config?.effective_instances)).toBeGreaterThan(1)
  expect(scaled?.process_metrics?.process_count).toBe(scaled?.worker_config?.effective_instances)

  const clear = { program_key: 'telegram', clear_override: true, apply_supervisor: true }
  await ask('adminQueueWorkersProgramUpdate', { data: clear })
  expect((await rowOf('telegram'))?.worker_config).toMatchObject({ effective_instances: 1, override: null })
})
