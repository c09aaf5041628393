import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import { useMarketTradeReport } from './useMarketTradeReport'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

async function open() {
  const sent = fakeService(() => ({ summary: {} }))
  const screen = useMarketTradeReport()
  await flushPromises()
  screen.band.value = 'half'
  const settled = async () => {
    vi.runAllTimers()
    await flushPromises()
  }
  return { ...screen, settled, queries: () => sent.map(({ params }) => params) }
}

it('opens with the trades of all days', async () => {
  const { queries } = await open()
  expect(queries()).toEqual([{ dateFor: 'overall' }])
})

it('leaves today for the first date, once it has been typed, and drops a last date without a first', async () => {
  const { scope, filters, band, filter, chooseScope, settled, queries } = await open()
  chooseScope('today')
  await settled()
  for (const tradeDateFrom of ['0002-03-05', '2026-03-05']) filter({ ...filters.value, tradeDateFrom })
  await settled()
  expect(scope.value).toBe('overall')
  expect(band.value).toBe('all')
  filter({ ...filters.value, tradeDateTo: '2026-03-09' })
  await settled()
  filter({ ...filters.value, tradeDateFrom: '' })
  await settled()
  filter({ ...filters.value, tradeDateTo: '2026-03-09' })
  await settled()
  expect(filters.value).toMatchObject({ tradeDateFrom: null, tradeDateTo: null })
  expect(queries().slice(1)).toEqual([
    { dateFor: 'today' },
    { dateFor: 'overall', tradeDateFrom: '2026-03-05' },
    { dateFor: 'overall', tradeDateFrom: '2026-03-05', tradeDateTo: '2026-03-09' },
    { dateFor: 'overall' },
    { dateFor: 'overall' },
  ])
})

it('clears dates and band with every press on a period, and keeps both for another user', async () => {
  const { filters, band, filter, chooseScope, settled, queries } = await open()
  filter({ tradeDateFrom: '2026-03-05' })
  await settled()
  band.value = 'half'
  filter({ ...filters.value, userId: 11 })
  await settled()
  expect(band.value).toBe('half')
  chooseScope('overall')
  chooseScope('overall')
  await settled()
  expect(band.value).toBe('all')
  expect(queries().slice(2)).toEqual([
    { userId: 11, dateFor: 'overall', tradeDateFrom: '2026-03-05' },
    { userId: 11, dateFor: 'overall' },
    { userId: 11, dateFor: 'overall' },
  ])
})
