import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { ServiceFailure } from '@/shared/answers/failures'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { useLoad } from '@/shared/loads/useLoad'
import { deferred } from '@/testing/deferred'
import { confirmAction } from './confirmAction'
import { tellStepUndone } from './endedSession'
import { notify } from './notify'
import { tellOnceOnly } from './onceOnlySteps'
import { holdOn } from './records'
import { reloadable } from './reloads'
import { UNKNOWN_OUTCOME, useAction, type ActionOptions } from './useAction'

vi.mock('./notify', () => ({ notify: vi.fn() }))
vi.mock('./endedSession', () => ({ tellStepUndone: vi.fn() }))
vi.mock('./confirmAction', () => ({ confirmAction: vi.fn() }))

const bot = { id: 7, name: 'Scalper' }
interface Answer {
  success: boolean
  message?: string
}

beforeEach(() => {
  vi.mocked(notify).mockClear()
  vi.mocked(tellStepUndone).mockClear()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

it('asks, acts on the row it asked about, tells and goes on', async () => {
  const pause = vi.fn((row: typeof bot) => Promise.resolve({ success: true, message: `${row.name} paused` }))
  const then = vi.fn()
  const { run } = useAction(pause, { ask: (row) => `Pause ${row.name}?`, done: ({ message }) => message, then })
  expect(await run(bot)).toBe(true)
  expect(confirmAction).toHaveBeenCalledWith({ message: 'Pause Scalper?' })
  expect(notify).toHaveBeenCalledExactlyOnceWith('positive', 'Scalper paused')
  expect(then).toHaveBeenCalledOnce()
})

it.each<[string, () => Promise<Answer>, string]>([
  ['a refusal', () => Promise.resolve({ success: false, message: 'Market closed' }), 'Market closed'],
  ['a refusal without a text', () => Promise.resolve({ success: false }), 'Could not pause'],
  ['a lost request', () => Promise.reject(new Error('Network Error')), 'Could not pause'],
])('tells of %s and does not go on', async (_, action, text) => {
  const then = vi.fn()
  const { run, busy } = useAction(action, { done: 'Paused', failed: 'Could not pause', then })
  expect(await run()).toBe(false)
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', text)
  expect(then.mock.calls.length).toBe(0)
  expect(busy.value).toBe(false)
})

it('does nothing without a yes', async () => {
  const action = vi.fn(() => Promise.resolve())
  const { run } = useAction(action, { ask: 'Sure?' })
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  expect(await run()).toBe(false)
  expect(action).not.toHaveBeenCalled()
})

it('says that a confirmed step was not done where the session ended during the question', async () => {
  const action = vi.fn(() => Promise.resolve())
  const { run } = useAction(action, { ask: 'Sure?' })
  vi.mocked(confirmAction).mockImplementationOnce(() => {
    endSession()
    return Promise.resolve(true)
  })
  expect(await run()).toBe(false)
  expect(action).not.toHaveBeenCalled()
  expect(tellStepUndone).toHaveBeenCalledOnce()
})

it.each<[string, () => Promise<Answer>, boolean[][]]>([
  ['is refused', () => Promise.reject(new ServiceFailure('Unauthenticated.', { status: 401 })), [[false]]],
  ['is refused in an answer', () => Promise.resolve({ success: false, message: 'Unauthenticated.' }), [[false]]],
  ['gets no answer', () => Promise.reject(new ServiceFailure('Network Error')), [[true]]],
  ['succeeds', () => Promise.resolve({ success: true }), []],
])('says that a step was not done, or perhaps not, where it %s once the session has ended', async (_, answer, told) => {
  const { run } = useAction(() => {
    endSession()
    return answer()
  })
  expect(await run()).toBe(false)
  expect(vi.mocked(tellStepUndone).mock.calls).toEqual(told)
  expect(notify).not.toHaveBeenCalled()
})

it('runs once for a row at a time, but side by side for several', async () => {
  let finish = () => {}
  const action = vi.fn<(row: { id: number }) => Promise<void>>(() => new Promise((resolve) => (finish = resolve)))
  const { run, isBusy } = useAction(action)
  const first = run(bot)
  await expect.poll(() => action).toHaveBeenCalledTimes(1)
  expect(await run({ ...bot })).toBe(false)
  expect([isBusy(7), isBusy({ id: 7 }), isBusy(8)]).toEqual([true, true, false])
  finish()
  const second = run({ id: 8 })
  await first
  await expect.poll(() => action).toHaveBeenCalledTimes(2)
  finish()
  expect(await second).toBe(true)
  expect(isBusy(7)).toBe(false)
})

it.each([
  ['with the usual notice', { done: 'Closed' }, ['positive', 'Closed']],
  [
    'with a notice for users who have left',
    { done: '', away: () => ['warning', 'Closed late'] as const },
    ['warning', 'Closed late'],
  ],
])('tells the outcome after the screen has gone, %s, but changes nothing on it', async (_, texts, notice) => {
  const scope = effectScope()
  const then = vi.fn()
  const action = scope.run(() => useAction(() => Promise.resolve(scope.stop()), { ...texts, then }))
  expect(await action?.run()).toBe(true)
  expect(notify).toHaveBeenCalledWith(...notice)
  expect(then).not.toHaveBeenCalled()
})

const refuse = (status: number, message = 'Withdrawn already') => {
  return () => Promise.reject(new ServiceFailure(message, { status, body: { message } }))
}

it.each<[string, () => Promise<Answer>, string[]]>([
  ['an answer', () => Promise.resolve({ success: true }), ['then', 'answered', 'shows']],
  ['a refusal', () => Promise.resolve({ success: false }), ['answered', 'shows']],
  ['a refusal by its status', refuse(409), ['shows']],
  ['a service that is busy', refuse(503, 'Busy'), []],
  ['no answer', () => Promise.reject(new ServiceFailure('', { timedOut: true })), ['unanswered', 'shows']],
  ['a fault without a reason', refuse(500, 'Server Error'), ['unanswered', 'shows']],
  ['a fault with its reason', refuse(500, 'The broker is down'), []],
])('after %s, calls what the screen wants to follow it', async (_, action, expected) => {
  const steps: string[] = []
  const note = (step: string) => () => void steps.push(step)
  const shows = () => Promise.resolve(steps.push('shows') > 0)
  const follow = { then: note('then'), answered: note('answered'), unanswered: note('unanswered') }
  await useAction(action, { ...follow, shows }).run()
  expect(steps).toEqual(expected)
})

it('asks about the record as it is by now, and sends nothing if the record can not be read', async () => {
  const resume = vi.fn(() => Promise.resolve())
  const read = vi.fn(() => Promise.resolve({ name: 'Renamed' }))
  const ask = async () => `Resume ${(await read()).name}?`
  const { run } = useAction(resume, { ask, failed: 'Could not resume' })
  expect(await run()).toBe(true)
  expect(confirmAction).toHaveBeenCalledExactlyOnceWith({ message: 'Resume Renamed?' })
  read.mockRejectedValueOnce(new ServiceFailure('No answer', { timedOut: true }))
  expect(await run()).toBe(false)
  expect(notify).toHaveBeenLastCalledWith('negative', 'Could not resume')
  expect([resume, confirmAction].map((step) => vi.mocked(step).mock.calls.length)).toEqual([1, 1])
})

it.each(['', 'Cancel it?'])('sends and asks nothing once its screen has gone, and says so: "%s"', async (question) => {
  const cancel = vi.fn(() => Promise.resolve())
  const scope = effectScope()
  const ask = () => Promise.resolve(scope.stop()).then(() => question)
  expect(await scope.run(() => useAction(cancel, { ask, left: 'Not cancelled' }))?.run()).toBe(false)
  expect(cancel).not.toHaveBeenCalled()
  expect(confirmAction).not.toHaveBeenCalled()
  expect(notify).toHaveBeenCalledExactlyOnceWith('info', 'Not cancelled')
})

it.each([
  [false, [2, 0]],
  [true, [1, 1]],
])('takes a repeatable step again unasked, unless it reaches many people: %s', async (isOnceOnly, [sent, asked]) => {
  vi.mocked(confirmAction).mockResolvedValue(false)
  const send = vi.fn(() => Promise.reject(new ServiceFailure('', { status: 500, isOnceOnly })))
  const unsure = { text: 'It may have been sent', again: { message: 'Send again?' } }
  const { run } = useAction(send, { repeatable: true, unsure, shows: () => Promise.resolve(true) })
  await run()
  await run()
  expect(send.mock.calls.length).toEqual(sent)
  expect(vi.mocked(confirmAction).mock.calls.length).toEqual(asked)
})

it('leaves a failure to the screen that shows it in place', async () => {
  const tooLong = new ServiceFailure('', { status: 422, body: { message: 'Too long' } })
  const action = vi.fn<() => Promise<void>>().mockRejectedValueOnce(tooLong).mockResolvedValue()
  const { run, failure } = useAction(action, { inPlace: true })
  await run()
  expect(failure.value?.text).toBe('Too long')
  expect(notify).not.toHaveBeenCalled()
  await run()
  expect(failure.value).toBeNull()
})

it('repeats nothing that may have been done: the next press only loads, and the one after it acts', async () => {
  const buy = vi.fn(() => Promise.reject(new ServiceFailure('No answer', { timedOut: true })))
  const recheck = vi.fn(() => Promise.resolve(false))
  const { run } = useAction(buy, { ask: 'Buy?', recheck })
  await run()
  expect(notify).toHaveBeenCalledExactlyOnceWith('warning', UNKNOWN_OUTCOME)
  await run()
  recheck.mockResolvedValue(true)
  await run()
  expect([buy, recheck, confirmAction].map((step) => vi.mocked(step).mock.calls.length)).toEqual([1, 3, 1])
  await run()
  expect(buy).toHaveBeenCalledTimes(2)
})

it('says why the service broke on the way, where it tells', async () => {
  const body = { message: 'Mailbox refused' }
  const { run } = useAction(() => Promise.reject(new ServiceFailure('', { status: 500, isOnceOnly: true, body })))
  await run()
  const text = 'The service failed ("Mailbox refused"), so this may have been done all the same.'
  expect(notify).toHaveBeenCalledExactlyOnceWith('warning', expect.stringContaining(text))
})

it('shows what may have been made before it asks about another one, and asks however often that has loaded', async () => {
  const make = vi.fn(() => Promise.reject(new ServiceFailure('No answer', { timedOut: true })))
  const shows = vi.fn(() => Promise.resolve(false))
  const unsure = { text: 'It may be there', again: { message: 'Make another one?' } }
  const { run } = useAction(make, { shows, unsure })
  const counts = async () => {
    await run()
    return [make, shows, confirmAction].map((step) => vi.mocked(step).mock.calls.length)
  }
  expect(await counts()).toEqual([1, 1, 0])
  expect(await counts()).toEqual([1, 2, 0])
  shows.mockResolvedValue(true)
  expect(await counts()).toEqual([1, 3, 0])
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  expect(await counts()).toEqual([1, 3, 1])
  expect(await counts()).toEqual([2, 4, 2])
  expect(confirmAction).toHaveBeenLastCalledWith(unsure.again)
})

it.each<[string, boolean, Partial<ActionOptions<[], Answer>>, string[]]>([
  ['may happen twice', false, {}, ['Pay?']],
  ['must not happen twice', true, {}, [expect.stringMatching(/got no answer.*Pay\?/s) as string]],
  [
    'must not happen twice, though a load settles its outcome',
    true,
    { recheck: () => Promise.resolve(true) },
    ['Pay?'],
  ],
])('after no answer to a request that %s, asks as it should', async (_, isOnceOnly, options, asked) => {
  const pay = vi.fn(() => Promise.reject(new ServiceFailure('No answer', { timedOut: true, isOnceOnly })))
  const { run } = useAction<[], Answer>(pay, { ask: 'Pay?', shows: () => Promise.resolve(true), ...options })
  await run()
  vi.mocked(confirmAction).mockClear()
  await run()
  expect(vi.mocked(confirmAction).mock.calls.map(([{ message }]) => message)).toEqual(asked)
})

/** A list that fails to load at first, and a payment that gets no answer. */
function lostPayment(isOnceOnly: boolean) {
  const fetchRows = vi.fn<() => Promise<string[]>>().mockRejectedValueOnce(new Error('Network Error'))
  fetchRows.mockResolvedValue([])
  const { load } = useLoad(fetchRows, { initial: [], immediate: false })
  const pay = vi.fn(() => Promise.reject(new ServiceFailure('No answer', { timedOut: true, isOnceOnly })))
  return { fetchRows, load, pay, run: useAction(pay, { shows: load }).run }
}

it('asks at the next press if the user has refreshed the list that could not be loaded', async () => {
  const { load, run } = lostPayment(true)
  await run()
  await load()
  await run()
  expect(confirmAction).toHaveBeenCalledOnce()
})

it.each([
  ['asks', true],
  ['acts', false],
])('tells that the list shows the outcome, though a refresh overtook the load, and %s next', async (_, isOnceOnly) => {
  const { fetchRows, load, pay, run } = lostPayment(isOnceOnly)
  await run()
  const own = deferred<string[]>()
  const refresh = deferred<string[]>()
  fetchRows.mockReturnValueOnce(own.promise).mockReturnValueOnce(refresh.promise)
  const second = run()
  void load({ silent: true })
  own.resolve([])
  await flushPromises()
  refresh.resolve([])
  await second
  expect(notify).toHaveBeenLastCalledWith('warning', expect.stringContaining('up to date again'))
  expect(pay).toHaveBeenCalledOnce()
  await run()
  expect(confirmAction).toHaveBeenCalledTimes(isOnceOnly ? 1 : 0)
  expect(pay).toHaveBeenCalledTimes(2)
})

/** A list, and steps on its rows that load it anew, as a screen sets them up. */
function screen() {
  const scope = effectScope()
  const fetchRows = vi.fn(() => Promise.resolve(['row']))
  const stop = vi.fn<(row: typeof bot) => Promise<Answer>>(() => Promise.resolve({ success: true }))
  const remove = vi.fn<(row: typeof bot) => Promise<Answer>>(() => Promise.resolve({ success: true }))
  const parts = scope.run(() => {
    const { load } = useLoad(fetchRows, { initial: [], immediate: false })
    const options = { record: 'bot', shows: load }
    return { load, stopping: useAction(stop, options), removal: useAction(remove, { ...options, then: () => load() }) }
  })
  if (!parts) throw new Error('The scope did not run')
  return { ...parts, fetchRows, stop, remove, scope }
}

it('takes no further step on a record before the list shows the last one', async () => {
  const { stopping, removal, stop, remove, fetchRows } = screen()
  const rows = deferred<string[]>()
  fetchRows.mockReturnValueOnce(rows.promise)
  await stopping.run(bot)
  expect(stopping.isBusy(bot)).toBe(true)
  expect(stopping.busy.value).toBe(true)
  expect(removal.isBusy(bot)).toBe(false)
  await stopping.run(bot)
  expect(notify).not.toHaveBeenCalled()
  await removal.run(bot)
  expect(notify).toHaveBeenCalledWith('info', expect.stringContaining('still under way'))
  expect(await removal.run({ ...bot, id: 8 })).toBe(true)

  rows.resolve(['row'])
  await flushPromises()
  expect(stopping.isBusy(bot)).toBe(false)
  await removal.run(bot)
  expect(stop.mock.calls.length).toBe(1)
  expect(remove.mock.calls.length).toBe(2)
  // Nothing is kept of what the screen had loaded.
  await flushPromises()
  expect([holdOn('bot 7'), holdOn('bot 8')]).toEqual([undefined, undefined])
})

it('holds each of several rows, for steps on one of them too', async () => {
  const recheck = vi.fn(() => Promise.resolve(false))
  const closeAll = vi.fn<(ids: number[]) => Promise<Answer>>(() =>
    Promise.reject(new ServiceFailure('No answer', { timedOut: true })),
  )
  const close = vi.fn<(id: number) => Promise<Answer>>(() => Promise.resolve({ success: true }))
  const all = useAction(closeAll, { record: 'trade', recheck })
  const single = useAction(close, { record: 'trade', recheck })
  await all.run([7, 8])
  await single.run(8)
  expect(await single.run(9)).toBe(true)
  expect(close.mock.calls).toEqual([[9]])
  recheck.mockResolvedValue(true)
  await single.run(8)
  await all.run([8, 9])
  await all.run([7, 9])
  expect(closeAll.mock.calls.length).toBe(2)
  expect(await single.run(8)).toBe(true)
})

it('takes no step on one of a kind while another step takes them all', async () => {
  const closed = deferred<Answer>()
  const all = useAction(() => closed.promise, { record: () => 'trade all' })
  const one = useAction(({ id }: typeof bot) => Promise.resolve(id), { record: 'trade' })
  const closing = all.run()
  expect(await one.run(bot)).toBe(false)
  expect(notify).toHaveBeenCalledExactlyOnceWith('info', expect.stringContaining('under way'))
  closed.resolve({ success: true })
  await closing
  expect(await one.run(bot)).toBe(true)
})

it('only loads at the next press when the list could not be loaded, unless it has been since', async () => {
  const { stopping, removal, stop, remove, load, fetchRows } = screen()
  fetchRows.mockRejectedValueOnce(new Error('Network Error')).mockRejectedValueOnce(new Error('Network Error'))
  await stopping.run(bot)
  await flushPromises()
  expect(stopping.isBusy(bot)).toBe(false)
  await removal.run(bot)
  await removal.run(bot)
  expect(remove.mock.calls.length).toBe(0)
  expect(fetchRows.mock.calls.length).toBe(3)
  expect(await removal.run(bot)).toBe(true)

  await flushPromises()
  fetchRows.mockRejectedValueOnce(new Error('Network Error'))
  await stopping.run(bot)
  await flushPromises()
  await load({ silent: true })
  await stopping.run(bot)
  expect(stop).toHaveBeenCalledTimes(3)
})

it('makes the list behind a dialog show the step before the next one, though the dialog has closed', async () => {
  const { stopping, stop, load, fetchRows } = screen()
  const dialog = effectScope()
  const options = { record: 'bot', shows: load, then: () => dialog.stop() }
  const saving = dialog.run(() => useAction((row: typeof bot) => Promise.resolve(row), options))
  fetchRows.mockRejectedValueOnce(new Error('Network Error'))
  await saving?.run(bot)
  await flushPromises()
  await stopping.run(bot)
  expect(stop.mock.calls.length).toBe(0)
  expect(fetchRows.mock.calls.length).toBe(2)
})

it('treats a load that calls another load as one', async () => {
  const inner = vi.fn(() => Promise.resolve(false))
  const { load: loadInner } = reloadable(inner, [])
  const { load } = useLoad(loadInner, { initial: false, immediate: false })
  const { run } = useAction(() => Promise.resolve(), { then: () => load() })
  await run()
  await flushPromises()
  expect(await run()).toBe(true)
})

it('waits only a while for a list that hangs, and not at all for a load beside the steps', async () => {
  vi.useFakeTimers()
  const { stopping, fetchRows } = screen()
  fetchRows.mockReturnValueOnce(new Promise(() => undefined))
  await stopping.run(bot)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(stopping.isBusy(bot)).toBe(false)
  const { load: loadBeside } = useLoad(() => new Promise(() => undefined), {
    initial: null,
    immediate: false,
    beside: true,
  })
  const moving = useAction(() => Promise.resolve(), { then: () => loadBeside() })
  await moving.run()
  expect(moving.busy.value).toBe(false)
  vi.useRealTimers()
})

it('remembers an unknown outcome after its dialog has gone, until what it changed has loaded or somebody else signs in', async () => {
  const pay = vi.fn<(row: typeof bot) => Promise<void>>(() =>
    Promise.reject(new ServiceFailure('No answer', { isOnceOnly: true })),
  )
  const recheck = vi.fn(() => Promise.resolve(false))
  const press = async () => {
    const scope = effectScope()
    const credit = scope.run(() => useAction(pay, { record: 'credit', recheck }))
    await credit?.run(bot)
    scope.stop()
  }
  keepDraftsOf('15')
  await press()
  expect(sessionStorage.getItem('orvix_drafts')).toContain('credit 7')
  await press()
  expect(pay.mock.calls.length).toBe(1)
  expect(recheck.mock.calls.length).toBe(2)
  recheck.mockResolvedValue(true)
  await press()
  expect(pay.mock.calls.length).toBe(1)
  expect(sessionStorage.getItem('orvix_drafts')).toBe(null)
  recheck.mockResolvedValue(false)
  await press()
  endSession()
  await press()
  expect(pay).toHaveBeenCalledTimes(2)
  endSession()
  keepDraftsOf('16')
  await press()
  expect(pay).toHaveBeenCalledTimes(3)
})

it('remembers a payment from the moment it is sent, in case the page is closed before the answer', async () => {
  const paid = deferred<Answer>()
  const pay = vi.fn<(row: typeof bot) => Promise<Answer>>(() => {
    tellOnceOnly()
    return paid.promise
  })
  keepDraftsOf('15')
  const running = useAction(pay, { record: 'invoice' }).run(bot)
  await flushPromises()
  expect(sessionStorage.getItem('orvix_drafts')).toContain('invoice 7')
  paid.resolve({ success: true })
  await running
  expect(sessionStorage.getItem('orvix_drafts')).toBeNull()
})

it('loads the result on the screen where the user is by then, before the next step', async () => {
  const answer = deferred<Answer>()
  const withdraw = vi.fn<(row: typeof bot) => Promise<Answer>>(() => answer.promise)
  const open = () => {
    const scope = effectScope()
    const rows = deferred<string[]>()
    const fetchRows = vi.fn(() => rows.promise)
    const action = scope.run(() => {
      const { load } = useLoad(fetchRows, { initial: [], immediate: false })
      return useAction(withdraw, { record: 'payout', shows: load })
    })
    return { scope, fetchRows, rows, press: () => action?.run(bot) }
  }
  const first = open()
  const running = first.press()
  await flushPromises()
  first.scope.stop()
  const second = open()
  answer.resolve({ success: true })
  await running
  expect(first.fetchRows.mock.calls.length).toBe(0)
  expect(second.fetchRows.mock.calls.length).toBe(1)
  await second.press()
  expect(withdraw).toHaveBeenCalledTimes(1)
  expect(notify).toHaveBeenCalledWith('info', expect.stringContaining('still under way'))
  second.rows.resolve(['row'])
  await flushPromises()
  await second.press()
  expect(withdraw).toHaveBeenCalledTimes(2)
  second.scope.stop()
})

it('does not free a payment of unknown outcome because an unrelated load recovers', async () => {
  const fetchNews = vi.fn(() => Promise.resolve('news'))
  const news = useLoad(fetchNews, { initial: '', immediate: false })
  const pay = vi.fn<(row: typeof bot) => Promise<Answer>>(() => Promise.reject(new ServiceFailure('', { status: 504 })))
  const { run } = useAction(pay, { record: 'order', recheck: () => Promise.resolve(false) })
  fetchNews.mockRejectedValueOnce(new Error('Network Error'))
  await news.load()
  await run(bot)
  await news.load()
  await run(bot)
  expect(pay).toHaveBeenCalledOnce()
})

it('does not free a payment of unknown outcome because another screen loads', async () => {
  const end = deferred<Error>()
  const pay = vi.fn<(id: number) => Promise<Answer>>(async () => {
    throw await end.promise
  })
  const recheck = vi.fn(() => Promise.resolve(true))
  const open = (options: ActionOptions<[number], Answer>) => {
    const scope = effectScope()
    return { scope, run: scope.run(() => useAction(pay, options))?.run }
  }
  const first = open({ record: 'seats', recheck })
  const running = first.run?.(1)
  await flushPromises()
  first.scope.stop()
  const list = vi.fn(() => Promise.resolve(true))
  const other = open({ record: 'seats', shows: list })
  end.resolve(new ServiceFailure('No answer', { timedOut: true }))
  await running
  expect(recheck.mock.calls.length).toBe(0)
  expect(list.mock.calls.length).toBe(1)
  other.scope.stop()
  await open({ record: 'seats', recheck }).run?.(1)
  expect(pay.mock.calls.length).toBe(1)
  expect(recheck.mock.calls.length).toBe(1)
})

it('opens what the newest press asked for, whichever answer comes last', async () => {
  const answers = [deferred<string>(), deferred<string>()]
  const then = vi.fn()
  const { run } = useAction((id: number) => answers[id]?.promise ?? Promise.reject(new Error()), {
    reads: 'newest',
    then,
  })
  const presses = [run(0), run(1)]
  answers[1]?.resolve('second')
  answers[0]?.resolve('first')
  await Promise.all(presses)
  expect(then).toHaveBeenCalledExactlyOnceWith('second', 1)
})
