import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useHubFigures } from './useHubFigures'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

async function open(answers: Record<string, unknown>) {
  const sent = fakeService(({ body }) => {
    const method = isRecord(body) ? String(body.method) : ''
    return answers[method] ?? { data: {} }
  })
  let hub!: ReturnType<typeof useHubFigures>
  const setup = () => {
    hub = useHubFigures()
    return () => null
  }
  mount({ setup })
  await flushPromises()
  const asked = () => sent.splice(0).map(({ body }) => (isRecord(body) ? body : {}))
  return { hub, answers, asked, methods: () => asked().map(({ method }) => method) }
}

it('asks for open positions only while the market is open, and for the queues in any case', async () => {
  const { hub, answers, asked, methods } = await open({ systemTradeSummary: { data: { totalTrades: 1 } } })
  const requests = asked()
  expect(requests).toHaveLength(13)
  expect(requests).toContainEqual({ method: 'dailyReports', days: 7 })
  expect(requests).toContainEqual({ method: 'adminQueueWorkersWorkload', data: {} })
  expect(requests).not.toContainEqual({ method: 'currentOpenTradesStatus' })

  answers.systemTradeSummary = { data: { totalTrades: 1, isMarketOpen: true } }
  await hub.refresh()
  expect(methods()).toContain('currentOpenTradesStatus')
  expect(notify).toHaveBeenLastCalledWith('positive', 'Dashboard refreshed', { timeout: 1500 })

  answers.systemTradeSummary = new Refusal(500)
  await hub.refresh()
  expect(methods().sort()).toEqual(['adminQueueWorkersWorkload', 'systemTradeSummary'])
  expect(notify).toHaveBeenLastCalledWith('negative', 'Failed to load dashboard')
  expect(hub.summary.data?.totalTrades).toBe(1)
})

it("finds the running P&L in the `data` within the answer's `data`", async () => {
  const points = [{ dayName: 'Mon', cumulativePnl: 5 }]
  const { hub } = await open({
    systemTradeSummary: { data: { totalTrades: 1 } },
    cumulativePnl: { data: { data: points } },
  })
  expect(hub.parts.cumulative.data).toEqual({ points })
})

it('keeps the counts of the bots that an answer leaves out, and drops a highlight that has gone', async () => {
  const { hub, answers } = await open({
    systemTradeSummary: { data: { totalTrades: 1, botBreakdown: { activeBots: 4 }, topUser: { name: 'Asha' } } },
    todayReport: { data: { trades: { total: 9 } } },
  })
  answers.systemTradeSummary = { data: { totalTrades: 2, botBreakdown: 'none', topUser: null } }
  answers.todayReport = { data: null }
  await hub.refresh()
  expect(hub.summary.data).toEqual({ totalTrades: 2, botBreakdown: { activeBots: 4 } })
  expect(hub.parts.today.data).toEqual({ trades: { total: 9 } })
})

it('is no longer busy once the newest figures are there, even if a part of an earlier refresh is still loading', async () => {
  const { hub, answers } = await open({ systemTradeSummary: { data: { totalTrades: 1 } } })
  const slow = deferred<unknown>()
  answers.dailyReports = slow.promise
  void hub.refresh()
  await flushPromises()
  answers.dailyReports = { data: {} }
  await hub.refresh()
  expect(hub.busy.value).toBe(false)
  slow.resolve({ data: {} })
  await flushPromises()
  expect(hub.busy.value).toBe(false)
})
