import { flushPromises, shallowMount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import PageHeader from '@/ui/PageHeader.vue'
import StaffOpenTradesPage from './StaffOpenTradesPage.vue'

const slot = { template: '<div><slot /></div>' }

it.each([
  [3, { total: 3 }, '3 open trades', false],
  [3, undefined, '3 open trades', false],
  [1, { total: '1' }, '1 open trade', false],
  [3, { total: '3120' }, '3 of 3120 open trades', true],
  [1, { total: 2 }, '1 of 2 open trades', true],
  [1, { total: 2, to: 2 }, '1 open trade', false],
])('counts %i trades with the paging %j as "%s"', async (count, meta, caption, isPart) => {
  const trades = Array.from({ length: count }, (_, place) => ({ id: place + 1 }))
  fakeService(() => ({ data: [...trades, null], meta }))
  const stubs = { QPage: slot, NoticeBar: slot, StatGrid: slot }
  const page = shallowMount(StaffOpenTradesPage, { global: { stubs } })
  await flushPromises()
  expect(page.getComponent(PageHeader).props('caption')).toBe(caption)
  expect(page.text().includes('The sums and the list below are of')).toBe(isPart)
})
