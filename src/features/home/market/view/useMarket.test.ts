import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useAuthStore } from '@/stores/authStore'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import { showPage } from '@/testing/showPage'
import { useMarket, type Market } from './useMarket'

enableAutoUnmount(afterEach)
beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => void vi.useRealTimers())

const prices = (ltp: number) => ({ data: { nifty: { label: 'NIFTY', timeLogs: [{ ltp, time: '', timestamp: 1 }] } } })
const summary = (isMarketOpen: boolean) => ({ data: { accountId: 1, isMarketOpen, market: [] } })

async function open(answers: Record<string, unknown> = {}, isMarketOpen = true) {
  const service = fakeMethods({
    getDashboard: summary(isMarketOpen),
    getMarketMovers: { data: null },
    getMarketSuggestions: { data: null },
    getMarketTradesForChart: { data: [] },
    getMarketDerivativesList: { data: [], meta: { total: 0 } },
    ...answers,
  })
  await useAuthStore().fetchDashboard()
  let market!: Market
  mount({ setup: () => void (market = useMarket('nifty_50')), template: '<i />' })
  await flushPromises()
  const asked = (method: string) => service.requests.filter(({ body }) => body.method === method)
  return { market, asked, answers: service.answers }
}

it('shows the chosen part of the day alone: late answers change nothing, and a failure leaves no former prices', async () => {
  const { market, asked } = await open()
  const shown = () => market.prices.data.value.series?.timeLogs[0]?.ltp
  const answer = async (place: number, reply: unknown) => {
    asked('getMarketIndexTimeLogs')[place]?.answer(reply)
    await flushPromises()
  }

  market.range.value = '1hr'
  await flushPromises()
  await answer(1, prices(160))
  await answer(0, prices(115))
  expect(shown()).toBe(160)

  void market.prices.load({ silent: true })
  await flushPromises()
  await answer(2, new Refusal(500))
  expect(shown()).toBe(160)

  market.range.value = '3hr'
  await flushPromises()
  await answer(3, new Refusal(500))
  expect(shown()).toBeUndefined()
  expect(market.prices.failed.value).toBe('The index prices could not be loaded')
})

it('refreshes while the market is open and the page can be seen, and loads the contracts once more when the market has closed', async () => {
  vi.useFakeTimers()
  const { asked, answers } = await open({ getMarketIndexTimeLogs: prices(100) })
  const counts = () =>
    ['getMarketIndexTimeLogs', 'getMarketMovers', 'getMarketDerivativesList', 'getMarketSuggestions'].map(
      (method) => asked(method).length,
    )
  expect(counts()).toEqual([1, 1, 1, 1])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(counts()).toEqual([2, 2, 2, 1])

  showPage('hidden')
  await vi.advanceTimersByTimeAsync(300_000)
  expect(counts()).toEqual([2, 2, 2, 1])
  showPage('visible')
  await vi.advanceTimersByTimeAsync(29_000)
  expect(counts()).toEqual([3, 3, 3, 1])

  answers.getDashboard = summary(false)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(counts()).toEqual([4, 4, 4, 1])
  await vi.advanceTimersByTimeAsync(90_000)
  expect(counts()).toEqual([4, 4, 5, 1])
})

it('lists all contracts again when the chosen expiry has passed', async () => {
  const page = (ids: number[], expiryOptions: string[]) => ({
    data: ids.map((id) => ({ id })),
    extra: { expiryOptions },
  })
  const { market, asked, answers } = await open({ getMarketDerivativesList: page([1], ['10 Mar', '17 Mar']) })
  delete answers.getMarketDerivativesList
  market.contracts.filter({ expiry: '10 Mar' })
  await flushPromises()
  asked('getMarketDerivativesList')
    .at(-1)
    ?.answer(page([], ['17 Mar']))
  await flushPromises()
  const last = asked('getMarketDerivativesList').at(-1)
  expect(last?.body.data).toMatchObject({ expiry: null, page: 1 })
  last?.answer(page([2, 3], ['17 Mar']))
  await flushPromises()
  expect(market.contracts.rows.length).toBe(2)
  expect(market.contracts.filters.expiry).toBe(null)
})

it('reads anything else in place of a list as an empty list', async () => {
  const { market } = await open({
    getMarketMovers: { data: { gainers: { 1: { id: 1 } }, losers: [null, { id: 2 }] } },
    getMarketSuggestions: { data: { totalCount: 1, suggestedScripts: { 1: {} } } },
    getMarketTradesForChart: { data: { 1: {} } },
  })
  expect(market.movers.data.value).toMatchObject({ gainers: [], losers: [{ id: 2 }], mostTraded: [] })
  expect(market.suggestions.data.value).toMatchObject({ suggestedIds: [], suggestedScripts: [] })
  expect(market.trades.data.value).toEqual([])
})
