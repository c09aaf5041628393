import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { copyText } from '@/shared/page/copyText'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeMethods } from '@/testing/fakeService'
import type { Machine, SelfUpdateAnswer } from '@/types/machine'
import { liveStats, servicesOf, shortAddress, updateState, updateTimes } from './machines'
import PanelAccess from './PanelAccess.vue'
import { useSelfUpdate } from './useSelfUpdate'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
vi.mock('@/shared/page/copyText')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})
afterEach(() => void vi.useRealTimers())

const machine: Machine = { key: 'box', name: 'Box', cpuUsage: 70, ram: '8 GB' }

it.each<[SelfUpdateAnswer, string]>([
  [{ running: true, exit_code: 0 }, 'Updating…'],
  [{ exit_code: 0, error: 'Odd' }, 'Up to date'],
  [{ exit_code: 1 }, 'Failed'],
  [{ error: 'Lost' }, 'Failed'],
  [{ exit_code: null, error: null }, 'Idle'],
])('sums up %o as %s', (status, label) => expect(updateState(status).label).toBe(label))

it('tells how long an update took, at least a minute', () => {
  const took = (seconds: number) =>
    updateTimes({
      started_at: '2026-03-10T09:05:00+05:30',
      finished_at: new Date(Date.parse('2026-03-10T09:05:00+05:30') + seconds * 1000).toISOString(),
    })
  expect(took(20)).toBe('Started 10 Mar 2026, 09:05 am · took ~1 min')
  expect(took(150)).toContain('~3 min')
})

it('reads services and addresses, and falls back to the figures of the list', () => {
  expect(servicesOf({ ...machine, run: ' api, ,queues ' })).toEqual(['api', 'queues'])
  expect([40, 41].map((length) => shortAddress('x'.repeat(length)))).toEqual(['x'.repeat(40), `${'x'.repeat(37)}...`])
  expect(liveStats(machine, null).cpu?.usage).toBe(70)
  expect(liveStats(machine, { cpu: { usage: 0 }, memory: { totalFormatted: '7.8 GB' } })).toMatchObject({
    cpu: { usage: 0 },
    memory: { totalFormatted: '8 GB' },
  })
})

function opened() {
  const { requests, answers } = fakeMethods()
  let update: ReturnType<typeof useSelfUpdate> | undefined
  const screen = mount(
    defineComponent(() => {
      update = useSelfUpdate(machine)
      return () => null
    }),
  )
  if (!update) throw new Error('The screen did not open')
  const answer = async (data: SelfUpdateAnswer | null, place = requests.length - 1) => {
    requests[place]?.answer(data ? { data } : { success: false })
    await flushPromises()
  }
  const press = async () => {
    void update?.trigger.run(machine)
    await flushPromises()
  }
  return { ...update, screen, requests, answers, answer, press }
}
const told = () => vi.mocked(notify).mock.calls.map(([, text]) => text)

it('follows an update until it has ended, and then asks no more', async () => {
  const { press, answer, requests, status, isUpdating } = opened()
  await press()
  await answer({ running: true })
  expect(told()).toEqual(['Self-update started on Box'])
  expect(isUpdating.value).toBe(true)
  expect(requests.length).toBe(2)
  await answer({ running: true, log: 'Fetching' })
  await vi.advanceTimersByTimeAsync(5_000)
  await answer({ running: false, exit_code: 0, log: 'Done' })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(status.value?.log).toBe('Done')
  expect(isUpdating.value).toBe(false)
  expect(requests.length).toBe(3)
})

it('keeps watching a new update when a late answer about the former one arrives', async () => {
  const { press, answer, requests, status } = opened()
  await press()
  await answer({ running: true })
  await answer(null)
  expect(status.value).toEqual({ error: 'Failed to read self-update status' })
  await press()
  await answer({ running: true })
  const late = requests.length - 1
  await vi.advanceTimersByTimeAsync(5_000)
  await answer({ running: true })
  await answer({ running: false }, late)
  expect(status.value?.running).toBe(true)
})

it('watches no update that did not start, and none once the screen has gone', async () => {
  const { press, answer, requests, isUpdating, screen } = opened()
  await press()
  await answer({ running: false })
  expect(told()).toEqual(['Self-update did not start'])
  expect(isUpdating.value).toBe(false)
  expect(requests.length).toBe(1)
  await press()
  screen.unmount()
  await answer({ running: true })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(requests.length).toBe(2)
})

it('shows credentials only when asked, and hides the password again with them', async () => {
  const secrets = { ...machine, aaPanelUsername: 'staff', aaPanelPassword: 'made-up' }
  const stubs = { QIcon: true, QBtn: { props: ['label'], template: '<button>{{ label }}<slot /></button>' } }
  const panel = mount(PanelAccess, { props: { machine: secrets, address: 'https://panel.example' }, global: { stubs } })
  const press = (name: string) => panel.get(`button[aria-label="${name}"]`).trigger('click')
  const reveal = () => panel.get('button').trigger('click')
  expect(panel.text()).not.toMatch(/panel\.example|staff|made-up/)
  await reveal()
  expect(panel.text()).toMatch(/panel\.example.*staff.*••••••••••••/s)
  await press('Show')
  expect(panel.text()).toContain('made-up')
  await press('Hide credentials')
  await reveal()
  expect(panel.text()).not.toContain('made-up')
  await panel.findAll('button[aria-label="Copy"]').at(-1)?.trigger('click')
  expect(copyText).toHaveBeenCalledWith('made-up', 'Copied to clipboard', 'Failed to copy', expect.anything())
})
