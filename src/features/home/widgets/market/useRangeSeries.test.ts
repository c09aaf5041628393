import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { useAuthStore } from '@/stores/authStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import { useRangeSeries } from './useRangeSeries'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

beforeEach(() => setActivePinia(createPinia()))

const rangeIn = ({ body }: SentRequest) => (isRecord(body) && isRecord(body.data) ? String(body.data.timeRange) : '')
const answerFor = (range: string) => ({ data: { nifty: { script: range, timeLogs: [] } } })

it('shows the range that was chosen last, whatever answer comes last', async () => {
  useAuthStore().accessToken = 'token'
  const answers: Record<string, ReturnType<typeof deferred<unknown>>> = { '1hr': deferred(), '3hr': deferred() }
  fakeService((request) => answers[rangeIn(request)]?.promise ?? answerFor(rangeIn(request)))
  const { range, series, loadIndexSeries } = useRangeSeries()
  const shown = () => series.value['NIFTY 50']?.script

  await loadIndexSeries()
  expect(shown()).toBe('15min')
  for (const next of ['1hr', '3hr'] as const) {
    range.value = next
    await flushPromises()
  }
  expect(shown()).toBe('15min')
  answers['3hr']?.resolve(answerFor('3hr'))
  await flushPromises()
  answers['1hr']?.resolve(answerFor('1hr'))
  await flushPromises()
  expect(shown()).toBe('3hr')
})

it('goes back to the range that is shown when another one fails to load', async () => {
  useAuthStore().accessToken = 'token'
  vi.spyOn(console, 'error').mockReturnValue()
  fakeService((request) => (rangeIn(request) === '3hr' ? new Refusal(503) : answerFor(rangeIn(request))))
  const { range, series, loadIndexSeries } = useRangeSeries()
  await loadIndexSeries()
  range.value = '3hr'
  await expect.poll(() => range.value).toBe('15min')
  expect(series.value['NIFTY 50']?.script).toBe('15min')
})
