import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { QueueRow } from '@/types/queueWorkload'
import { chartsOf } from './charts'
import { readSources } from './figures'
import { headlineOf, markersOf } from './headline'
import MachineOverview from './MachineOverview.vue'
import { useMachineActions } from './useMachineActions'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})

const row = (given: Partial<QueueRow> = {}): QueueRow => ({
  queue: 'default',
  program_key: 'default',
  program_name: 'Default',
  log_prefix: 'worker-default',
  pending: 0,
  reserved: 0,
  total: 0,
  failed_jobs: 0,
  ...given,
})

it('adds up both parts, and calls a part active only when all its processes run', () => {
  const sources = readSources(
    {
      hub: {
        machine: { cpu: { usage: 75 } },
        queue: [
          row({ pending: '7', failed_jobs: 2, configured_worker_instances: 3 }),
          row({ pending: 'many', configured_worker_instances: 3, worker_config: { effective_instances: 1 } }),
        ],
        supervisor: [
          { name: 'a', status: 'RUNNING' },
          { name: 'b', status: 'STARTING' },
        ],
      },
      market: { queue: null, supervisor: [] },
    },
    {},
  )
  expect(sources.map(({ isActive, summary }) => [isActive, summary])).toEqual([
    [false, { pending: 7, failed: 2, workers: 4 }],
    [false, null],
  ])
  expect(markersOf(sources).map(({ value }) => value)).toEqual(['0/2 Active', '2 failed'])
  expect(headlineOf(sources).map(({ value, tone }) => [value, tone])).toEqual([
    ['2', undefined],
    ['7', 'warn'],
    ['2', 'loss'],
    ['4', undefined],
    ['75.0%', 'warn'],
    ['—', 'neutral'],
  ])
})

it('draws every queue at every time, and skips points without a value', () => {
  const one = '2026-03-10T10:00:00Z'
  const two = '2026-03-10T11:00:00Z'
  const [cpu, ram, pending] = chartsOf({
    machine: [{ recorded_at: one }, { recorded_at: two, data: { cpu: { usage: '12.5' } } }],
    pending_queues: [
      { recorded_at: one, queues: { a: 1 } },
      { recorded_at: two, queues: { b: '4', a: 2 } },
    ],
  })
  expect(cpu?.chart.series.map(({ data }) => data)).toEqual([[[Date.parse(two), 12.5]]])
  expect(cpu?.chart.formatHead?.(Date.parse(two))).toBe('10 Mar 2026, 04:30 pm')
  expect(ram?.chart.series).toEqual([])
  expect(pending?.chart.series.map(({ name, data }) => [name, data.map((point) => [point].flat(2)[1])])).toEqual([
    ['a', [1, 2]],
    ['b', [0, 4]],
  ])
})

/**
 * Opens the screen's actions. `answer` gets the method and the data of each request and returns the service's reply.
 */
function open(answer: (method: string, data: Record<string, unknown>) => unknown) {
  const sent = fakeService(({ body }) => {
    if (!isRecord(body)) return null
    const data = isRecord(body.data) ? body.data : {}
    return answer(String(body.method), data)
  })
  const load = vi.fn().mockResolvedValue(true)
  let actions: ReturnType<typeof useMachineActions> | undefined
  mount(
    defineComponent(() => {
      actions = useMachineActions(load)
      return () => null
    }),
  )
  if (!actions) throw new Error('The screen did not open')
  return { ...actions, load, sent }
}
const told = () => vi.mocked(notify).mock.calls.map(([type, text]) => `${type}: ${text}`)
const sync = { kind: 'command', id: 'app:sync-derivative', label: 'Sync Derivative' } as const
const deploy = { kind: 'script', id: 'deployHub', label: 'Deploy Hub' } as const

it.each([
  [sync, { data: { success: true } }, 'positive: Sync Derivative executed successfully'],
  [sync, { data: { success: false } }, 'warning: Sync Derivative executed with errors'],
  [sync, { success: false, message: 'No' }, 'warning: Sync Derivative executed with errors'],
  [sync, new Refusal(503), 'negative: Failed to execute Sync Derivative'],
  [deploy, { data: {} }, 'warning: Deploy Hub failed to start'],
  [deploy, new Refusal(403, { message: 'Not allowed' }), 'negative: Not allowed'],
])('tells of %o answered by %o', async (task, answer, notice) => {
  const { run, executing } = open(() => answer)
  void run.run(task)
  expect(executing.value).toBe(true)
  await flushPromises()
  expect(told()).toEqual([notice])
  expect(executing.value).toBe(false)
})

it('asks the usual question before a reboot, even after another task got no answer', async () => {
  const { run } = open(() => new Refusal(504))
  const reboot = { kind: 'command', id: 'app:reboot-machine', label: 'Reboot Hub Machine' } as const
  for (const task of [sync, reboot, sync]) await run.run(task)
  const asked = vi.mocked(confirmAction).mock.calls.map(([{ message }]) => message)
  const again = expect.stringMatching(/^The last try got no answer.*Run "Sync Derivative"\?$/)
  expect(asked).toEqual(['Run "Sync Derivative"?', 'Run "Reboot Hub Machine"?', again])
})

it('lets Enter confirm only what does no harm', async () => {
  const { run } = open(() => ({ data: { success: true } }))
  const stubs = { QBtn: { template: '<button />' }, Panel: { template: '<div><slot /></div>' } }
  const buttons = readSources({}, {}).flatMap((of) => {
    const props = { of, machineKey: 'box', executingCommand: false, onRun: run.run }
    return mount(MachineOverview, { props, global: { stubs } }).findAll('button')
  })
  for (const button of buttons) {
    await button.trigger('click')
    await flushPromises()
  }
  const asked = vi.mocked(confirmAction).mock.calls.map(([{ message, danger }]) => (danger ? message : null))
  expect(asked.slice(0, 4)).toEqual([null, null, null, null])
  expect(asked.slice(4)).toContain('Run "Reboot Hub Machine"?')
  expect(asked.slice(4)).not.toContain(null)
})

it('flushes a queue without a question, and loads the dashboard anew even after a refusal', async () => {
  const answers = [{ data: { success: false, message: 'It is locked' } }, { data: { success: true } }]
  const { flush, load, sent } = open(() => answers.shift())
  const wanted = { id: 'hub a', source: 'hub', queue: 'a' } as const
  await flush.run(wanted)
  expect(told()).toEqual(['warning: It is locked'])
  expect(load.mock.calls.length).toBe(1)
  await flush.run(wanted)
  expect(told().at(-1)).toBe('positive: Queue flushed on hub')
  expect(load.mock.calls.length).toBe(2)
  expect(sent.length).toBe(2)
  expect(vi.mocked(confirmAction).mock.calls).toEqual([])
})

it('flushes all queues one after another, and counts and names what failed', async () => {
  const { flushAll, load, sent } = open((_, { queue_name }) => {
    if (queue_name === 'b') return new Refusal(500)
    return { data: { success: queue_name !== 'c' } }
  })
  const rows = ['a', 'b', 'c', ''].map((queue) => row({ queue, program_key: '' }))
  await flushAll.run('market', rows)
  const message = 'Flush all 4 queue(s) on MARKET? This cannot be undone.'
  expect(confirmAction).toHaveBeenCalledWith(expect.objectContaining({ message }))
  expect(told()).toEqual(['warning: Flushed 1 queue(s), 2 failed on market: b, c'])
  expect(sent.length).toBe(3)
  expect(load).toHaveBeenCalledOnce()
})
