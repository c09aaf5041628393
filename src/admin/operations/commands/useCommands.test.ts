import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME } from '@/shared/steps/useAction'
import { fakeMethods, fakeService, Refusal } from '@/testing/fakeService'
import { useCommands } from './useCommands'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: () => Promise.resolve(true) }))
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
})

it('runs each command once at a time, but different ones side by side', async () => {
  const { requests, request } = fakeMethods()
  const { run, isBusy, result } = useCommands()
  void run('app:close-all-open-trades', {})
  void run('app:close-all-open-trades', {})
  void run('app:sync-derivative', {})
  await flushPromises()
  expect(requests.map(({ body }) => body.data)).toEqual([
    { command: 'app:close-all-open-trades', options: {} },
    { command: 'app:sync-derivative', options: {} },
  ])
  request(1).answer({ data: { success: true, output: 'Done' } })
  await flushPromises()
  expect([isBusy('app:close-all-open-trades'), isBusy('app:sync-derivative')]).toEqual([true, false])
  expect(result.value).toMatchObject({ success: true, output: 'Done' })
})

it.each([
  [{ data: { success: false, output: 'Half', exitCode: 1 } }, { output: 'Half', exitCode: 1 }, 'warning'],
  [{ success: false, data: { success: false, output: 'Half' } }, { output: 'Half' }, 'warning'],
  [{ success: false, message: 'Not now' }, { error: 'Not now' }, 'warning'],
  [new Refusal(500, { message: 'Down' }), { error: 'Down' }, 'negative'],
  [new Refusal(504), { error: UNKNOWN_OUTCOME, isUnanswered: true }, 'warning'],
])('keeps the result of a command that did not succeed: %o', async (answer, held, notice) => {
  fakeService(() => answer)
  const { run, result } = useCommands()
  await run('app:reboot-machine', {})
  expect(result.value).toMatchObject({ success: false, ...held })
  expect(vi.mocked(notify).mock.lastCall?.[0]).toBe(notice)
})

it('shows the result of a command to somebody who left while it ran and has come back', async () => {
  const { request } = fakeMethods()
  let commands!: ReturnType<typeof useCommands>
  const Screen = {
    setup() {
      commands = useCommands()
      return () => null
    },
  }
  const visits = mount({ props: ['visit'], render: ({ visit }: { visit: number }) => h(Screen, { key: visit }) })
  void commands.resetDay()
  await flushPromises()
  await visits.setProps({ visit: 2 })
  const { result, isResetting } = commands
  expect(result.value).toBe(null)
  expect(isResetting.value).toBe(true)
  request(0).answer({ data: { success: true, output: 'Done' } })
  await flushPromises()
  expect(result.value?.output).toBe('Done')
  expect(isResetting.value).toBe(false)
})
