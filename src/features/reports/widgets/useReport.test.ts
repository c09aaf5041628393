import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { remakeScreen } from '@/shared/forms/keptChoice'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { like } from './reportAnswer'
import { useReport } from './useReport'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

function open(isStaff = false) {
  const held: ReturnType<typeof deferred<unknown>>[] = []
  const sent = fakeService(() => {
    const request = deferred<unknown>()
    held.push(request)
    return request.promise
  })
  const filters = { dateFor: null, botId: null, ...(isStaff ? { userId: null } : { month: '2026-03' }) }
  const report = effectScope().run(() =>
    useReport('daily-pnl', { isStaff, filters, read: ({ summary }) => like({ total: 0 }, summary) }),
  )
  if (!report) throw new Error('No scope')
  const answer = async (index: number, reply: unknown) => {
    await flushPromises()
    held[index]?.resolve(reply)
    await flushPromises()
  }
  return { report, sent, answer }
}

it('shows only the answer to the filters that are set', async () => {
  const { report, sent, answer } = open()
  const shown = () => ({
    total: report.data.value.total,
    isCurrent: report.isCurrent.value,
    isLoading: report.loading.value,
  })
  await answer(0, { summary: { total: '7' } })
  expect(shown()).toEqual({ total: 7, isCurrent: true, isLoading: false })

  report.filter({ dateFor: 'today' })
  report.filter({ dateFor: null, botId: 4 })
  expect(shown()).toEqual({ total: 7, isCurrent: false, isLoading: true })
  await answer(2, { summary: { total: 4 } })
  await answer(1, { summary: { total: 1 } })
  expect(shown()).toEqual({ total: 4, isCurrent: true, isLoading: false })
  expect(sent.map(({ params }) => params)).toEqual([
    { month: '2026-03' },
    { dateFor: 'today', month: '2026-03' },
    { botId: 4, month: '2026-03' },
  ])
})

it.each([
  ['the present month, which goes on with the calendar', {}, '2026-04'],
  ['a chosen month', { month: '2026-02' }, '2026-02'],
  ['a month that was left again', { month: '2026-03' }, '2026-04'],
])('keeps the chosen bot on a new day, beside %s', (_, change, month) => {
  fakeService(() => ({}))
  const openIn = (present: string) => {
    const screen = effectScope()
    const filters = { month: present, market: null, botId: null }
    const report = screen.run(() => useReport('calendar-stats', { filters, read: () => null }))
    if (!report) throw new Error('No scope')
    return { screen, report }
  }
  const yesterday = openIn('2026-03')
  yesterday.report.filter({ botId: 4, ...change })
  remakeScreen(() => yesterday.screen.stop())
  const today = openIn('2026-04')
  expect(today.report.filters.value).toEqual({ month, market: null, botId: 4 })
  today.screen.stop()
})

it.each([new Refusal(500), { success: false }, '<html>', null])(
  'takes the answer %j for a failure, and keeps figures only while the filters are still theirs',
  async (failure) => {
    const { report, answer } = open(true)
    await answer(0, { summary: { total: 7 } })
    void report.load()
    await answer(1, failure)
    expect(report.failed.value).toEqual(expect.any(String))
    expect(report.isCurrent.value).toBe(true)

    report.filter({ userId: 3 })
    await answer(2, failure)
    expect(report.failed.value).toEqual(expect.any(String))
    expect(report.isCurrent.value).toBe(false)
    report.filter({ userId: 3 })
    await answer(3, { summary: null })
    expect(report.failed.value).toBe(null)
    expect(report.isCurrent.value).toBe(true)
    expect(report.data.value.total).toBe(0)
  },
)
