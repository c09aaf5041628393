import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { QueueRow, WorkerConfig } from '@/types/queueWorkload'
import { memoryText } from '../widgets/queueFigures'
import { readSettings, runNotice, runSummary } from './autoScale'
import OverrideDialog from './OverrideDialog.vue'
import { useAutoScale } from './useAutoScale'
import { useQueueWorkload } from './useQueueWorkload'
import { readWorkloads, scaleOf, totalsOf, withAnswer } from './workload'

vi.mock('@/shared/steps/notify')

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

it('reads one machine or several, each name once, and completes what an answer lacks', () => {
  expect(readWorkloads('a page')).toEqual({ current: '', machines: [] })
  const { current, machines } = readWorkloads({
    current_machine: 'one',
    machines: [
      { machine: 'one', is_current: 1, queues: [row()] },
      { machine: 'one' },
      { machine: 'two', queues: null },
    ],
  })
  expect(current).toBe('one')
  expect(machines.length).toBe(2)
  expect(machines[0]?.is_current).toBe(true)
  expect(machines[1]?.queues).toEqual([])
  expect(readWorkloads({ machine: 'only', queues: [row()] }).machines).toMatchObject([{ machine: 'only' }])
})

it("puts an action's answer in the place of the machine that answers, under its own name", () => {
  const own = { queue_connection: 'redis', supervisor_ini_path: '/etc/workers.ini' }
  const before = readWorkloads({ machines: [{ machine: 'far' }, { machine: 'near', is_current: true, ...own }] })
  const answer = { machine: 'other name', queues: [row({ pending: '7' }), row({ pending: 5 })] }
  const { machines } = withAnswer(before, answer)
  expect(machines).toMatchObject([
    { machine: 'far', queues: [] },
    { machine: 'near', is_current: true, ...own },
  ])
  expect(machines.map((machine) => totalsOf(machine).pending)).toEqual([0, 12])
  expect(withAnswer(before, undefined)).toEqual(before)
})

it.each<[WorkerConfig | undefined, ReturnType<typeof scaleOf>]>([
  [undefined, null],
  [
    { baseline_instances: 1, effective_instances: 3 },
    { kind: 'instances-up', delta: 2 },
  ],
  [{ baseline_instances: 9 }, { kind: 'instances-down', delta: 5 }],
  [{ baseline_instances: 4, baseline_memory_mb: 1024, effective_memory_mb: 2048 }, { kind: 'memory-only' }],
  [{ baseline_instances: 4, baseline_memory_mb: 1024, effective_memory_mb: '1024' }, null],
])('compares the workers in force with the configuration: %o', (worker_config, scale) => {
  expect(scaleOf(row({ worker_config, configured_worker_instances: 4 }))).toEqual(scale)
})

it('writes memory in megabytes up to a gigabyte', () => {
  expect([511.6, 1023.6, 1024, null].map(memoryText)).toEqual(['512 MB', '1024 MB', '1.00 GB', '—'])
})

it('reads the scaling settings bare or under `config`, and fills in the usual values for missing ones', () => {
  const read = { enabled: false, apply_supervisor: true, cooldown_seconds: 120, max_instances_cap: 32 }
  expect(readSettings({ config: { cooldown_seconds: '120' } })).toMatchObject(read)
  expect(readSettings({ cooldown_seconds: 120, apply_supervisor: null })).toMatchObject(read)
  expect(readSettings({ config: 'none' })).toBeNull()
})

it('sums up a run of the automatic scaling', () => {
  const failed = { ran: false, supervisor: { ok: false, message: '' } }
  expect(runNotice(failed, true)).toEqual(['warning', 'Supervisor step failed.'])
  expect(runNotice({ ran: false }, false)).toEqual(['info', 'Turn on auto-scale to apply scaling from queue depth.'])
  expect(runNotice({ changes: [] }, true)).toEqual(['positive', 'Dry run: no scaling changes needed.'])
  expect(runNotice({ changes: [] }, false)).toEqual(['positive', 'Auto-scale run completed.'])
  expect([{ dry_run: true, changes: [1] }, {}].map(runSummary)).toEqual([
    'Dry run · 1 program change',
    'Apply run · 0 program changes',
  ])
})

it.each<[string, object, object]>([
  ['more memory, and as many workers as it has by now', { Memory: 1024 }, { instances: 6, memory_mb: 1024 }],
  ['what it has by now, where nothing is changed', {}, { instances: 6, memory_mb: 512 }],
])('gives a program %s', async (_, entered, saved) => {
  const withWorkers = (effective_instances: number) =>
    row({ worker_config: { effective_instances, effective_memory_mb: 512 } })
  const sent = fakeService(() => ({
    machines: [
      { machine: 'far', queues: [withWorkers(9)] },
      { machine: 'near', is_current: true, queues: [withWorkers(6)] },
    ],
  }))
  const stubs = {
    FormDialog: { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' },
    QCheckbox: true,
    QBtn: true,
    NumberField: { name: 'NumberField', props: ['label'], template: '<i />' },
  }
  const props = { modelValue: true, row: withWorkers(2), workloads: useQueueWorkload() }
  const dialog = mount(OverrideDialog, { props, global: { stubs } })
  for (const [name, value] of Object.entries(entered)) {
    const field = dialog.findAllComponents(stubs.NumberField).find((one) => one.props('label').includes(name))
    field?.vm.$emit('update:modelValue', value)
  }
  dialog.getComponent(stubs.FormDialog).vm.$emit('submit')
  await flushPromises()
  const updates = sent.flatMap(({ body }) =>
    isRecord(body) && body.method === 'adminQueueWorkersProgramUpdate' ? [body.data] : [],
  )
  expect(updates).toEqual([{ program_key: 'default', apply_supervisor: true, clear_override: false, ...saved }])
})

it('saves only the scaling settings that were changed here, and keeps what is typed meanwhile', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const stored = { enabled: false, cooldown_seconds: 90, max_instances_cap: 32 }
  const late = deferred<undefined>()
  let isRefused = true
  fakeService(async ({ body }) => {
    const { method, data } = body as { method: string; data: object }
    if (!method.endsWith('Update')) return { data: { ...stored } }
    if (isRefused) return new Refusal(422)
    Object.assign(stored, data)
    return late.promise
  })
  const scaling = effectScope().run(() => useAutoScale(() => Promise.resolve(true)))
  if (!scaling) throw new Error('The scope has ended')
  const { draft, save, reset } = scaling
  await flushPromises()
  draft.form.value.max_instances_cap = 8
  stored.enabled = true
  stored.cooldown_seconds = 600
  await save.run()
  await flushPromises()
  expect(draft.form.value).toMatchObject({ enabled: true, cooldown_seconds: 600, max_instances_cap: 8 })
  expect(stored.max_instances_cap).toBe(32)

  isRefused = false
  const saving = save.run()
  await flushPromises()
  draft.form.value.cooldown_seconds = 60
  late.resolve(undefined)
  await saving
  await flushPromises()
  expect(stored).toMatchObject({ enabled: true, cooldown_seconds: 600, max_instances_cap: 8 })
  expect(draft.form.value).toMatchObject({ cooldown_seconds: 60, max_instances_cap: 8 })
  const resetting = reset()
  draft.form.value.max_instances_cap = 16
  await resetting
  expect(draft.form.value).toMatchObject({ cooldown_seconds: 600, max_instances_cap: 16 })
})
