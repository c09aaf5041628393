import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import { usePlatformFigures } from './usePlatformFigures'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

async function open(answers: Record<string, unknown>) {
  const asked: string[] = []
  fakeService(({ body }) => {
    const { method, days } = isRecord(body) ? body : {}
    asked.push(days ? `${String(method)} ${String(days)}` : String(method))
    return answers[String(method)] ?? { data: {} }
  })
  let figures!: ReturnType<typeof usePlatformFigures>
  const setup = () => {
    figures = usePlatformFigures()
    return () => null
  }
  mount({ setup })
  await flushPromises()
  return { figures, answers, asked: () => asked.splice(0) }
}

const SUMMARY = { data: { totalUsers: 3 } }

it('asks for no other part when there is no summary', async () => {
  const { figures, answers, asked } = await open({ systemTradeSummary: { data: null } })
  expect(asked()).toEqual(['systemTradeSummary'])
  answers.systemTradeSummary = new Refusal(500)
  await figures.refresh()
  expect(asked()).toEqual(['systemTradeSummary'])
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'Failed to load dashboard')
  expect(figures.loadedAt.value).toBeUndefined()
})

it('loads all parts side by side, and says how many of them a refresh could not load', async () => {
  const { figures, answers, asked } = await open({ systemTradeSummary: SUMMARY })
  expect(asked()).toHaveLength(10)
  await figures.refresh()
  expect(notify).toHaveBeenLastCalledWith('positive', 'Dashboard refreshed', { timeout: 1500 })
  answers.userGeoStats = new Refusal(500)
  answers.recentUsers = new Refusal(500)
  await figures.refresh()
  expect(notify).toHaveBeenLastCalledWith('negative', '2 of 9 parts could not be refreshed')
  expect(figures.parts.places.data).toEqual({})
})

it("keeps the day's leaders when an answer leaves them out, and empties a list that comes empty", async () => {
  const { figures, answers } = await open({
    systemTradeSummary: SUMMARY,
    todayReport: { data: { users: { total: 1 }, topProfitUsers: [{ userId: 1 }], topLossUsers: [{ userId: 2 }] } },
  })
  answers.todayReport = { data: { topProfitUsers: null, topLossUsers: [] } }
  await figures.refresh()
  expect(figures.parts.today.data).toEqual({ topProfitUsers: [{ userId: 1 }], topLossUsers: [] })
})

it('asks for both series anew when their range changes', async () => {
  const { figures, asked } = await open({ systemTradeSummary: SUMMARY })
  asked()
  figures.days.value = 90
  await flushPromises()
  expect(asked()).toEqual(['userGrowthStats 90', 'userActivityChart 90'])
})
