import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME } from '@/shared/steps/useAction'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { actionText, actionTone } from './programs'
import { useProgramActions } from './useProgramActions'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')

beforeEach(() => {
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  vi.spyOn(console, 'error').mockReturnValue()
})

it('takes one step at a time with each program, whatever the others do', async () => {
  const answers = [deferred<unknown>(), deferred<unknown>()]
  const sent = fakeService(() => answers[sent.length - 1]?.promise)
  const load = vi.fn().mockResolvedValue(true)
  const { run, isBusy } = useProgramActions(load)
  void run('group:one/a b', 'start')
  await flushPromises()
  void run('two', 'force', 'It hangs')
  await flushPromises()
  void run('two', 'start')
  await flushPromises()
  expect(sent.map(({ path, body }) => [path, body])).toEqual([
    ['/v1/admin/supervisor/programs/group%3Aone%2Fa%20b/start', {}],
    ['/v1/admin/supervisor/programs/two/stop', { force: true, reason: 'It hangs' }],
  ])
  expect(confirmAction).toHaveBeenCalledOnce()

  answers[1]?.resolve({})
  await flushPromises()
  expect([isBusy('group:one/a b'), isBusy('two')]).toEqual([true, false])
  expect(notify).toHaveBeenLastCalledWith('positive', 'two force-stopped')
  expect(load).toHaveBeenCalledOnce()
})

it.each([
  [new Refusal(409, { message: 'It is stopped already.' }), 'negative', 'It is stopped already.', 1],
  [new Refusal(503), 'negative', 'Could not stop one', 0],
  [new Refusal(504), 'warning', UNKNOWN_OUTCOME, 1],
])(
  'tells why a program was not stopped, and loads its state where that may have changed',
  async (answer, type, text, loads) => {
    fakeService(() => answer)
    const load = vi.fn().mockResolvedValue(true)
    await useProgramActions(load).run('one', 'force', 'It hangs')
    expect(notify).toHaveBeenLastCalledWith(type, text)
    expect(load).toHaveBeenCalledTimes(loads)
  },
)

it.each([
  ['force_stop', 'blocked', true, 'Force stop · blocked', 'warn'],
  ['force_stop', 'done', true, 'Force stop · done', 'loss'],
  ['stop', 'failed', false, 'Stop · failed', 'loss'],
  ['reread', 'ok', false, 'reread · ok', 'profit'],
])('names a recorded action: %s, %s', (action, status, force, text, tone) => {
  const entry = { id: 1, program: 'one', user: 'Arjun', created_at: '', action, status, force }
  expect(actionText(entry)).toEqual(text)
  expect(actionTone(entry)).toEqual(tone)
})
