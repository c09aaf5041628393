import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import type { List } from '@/shared/loads/useList'
import { fakeService } from '@/testing/fakeService'
import type { AdminTradeFilters, AdminTradeRow } from '@/types/remote/admin/trades'
import TradesListPage from './TradesListPage.vue'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)

const stubs = {
  ListScreen: { props: ['list'], template: '<div><slot name="rows" :rows="list.rows" /></div>' },
  TradeCardNew: { name: 'TradeCard', props: ['trade'], template: '<b>{{ trade.id }}</b>' },
}

async function open(address: string, rows: AdminTradeRow[] = []) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:any(.*)', component: { template: '' } }],
  })
  await router.push(address)
  const sent = fakeService(() => ({ data: rows, meta: { total: 90, last_page: 9 } }))
  const page = mount(TradesListPage, { global: { plugins: [createPinia(), router], stubs } })
  await flushPromises()
  const list: List<AdminTradeRow, AdminTradeFilters> = page.getComponent(stubs.ListScreen).props('list')
  const asked = () =>
    sent.flatMap(({ body }) => {
      if (!isRecord(body) || body.method !== 'adminTradesList') return []
      expect(body.per_page).toBe(10)
      return [{ ...body, method: undefined, per_page: undefined }]
    })
  return { page, list, router, asked }
}

it.each([
  ['', {}],
  ['?userId=15&dateFor=today', { userId: 15, for: 'today' }],
  ['?botId=7&pnlFilter=profit&botTypeId=sensex', { botId: 7, pnlFilter: 'profit', botTypeId: 'sensex' }],
  ['?userId=abc&derivativeId=0&enableMarket=nifty_fin_service&dateFor=overall&dataQuality=bad', {}],
])('reads only valid filters from the address "%s"', async (query, args) => {
  expect((await open(`/admin/trades${query}`)).asked()).toEqual([{ page: 1, ...args }])
})

it('follows a link to other trades, and removes only its own filters from the address when they are cleared', async () => {
  const { list, router, asked } = await open('/admin/trades?botId=7&userId=15')
  await router.push('/admin/trades?botId=7&derivativeId=3')
  await flushPromises()
  expect(asked().at(-1)).toEqual({ page: 1, botId: 7, derivativeId: 3 })
  list.clear()
  await flushPromises()
  expect(asked().at(-1)).toEqual({ page: 1 })
  expect(router.currentRoute.value.query).toEqual({ botId: '7' })
})

it('sends either a named day or dates, whichever was chosen last', async () => {
  const { list, asked } = await open('/admin/trades?dateFor=yesterday')
  list.filter({ from: '2026-03-02' })
  await list.load()
  expect(asked().at(-1)).toEqual({ page: 1, from: '2026-03-02' })
  list.filter({ for: 'today' })
  await flushPromises()
  expect(asked().at(-1)).toEqual({ page: 1, for: 'today' })
})

it('ignores a trade or derivative number of 0', async () => {
  const { list, asked } = await open('/admin/trades')
  list.filter({ tradeId: 0, derivativeId: 0 })
  await list.load()
  expect(asked().at(-1)).toEqual({ page: 1 })
})

it('shows trades without a contract only while the list is filtered by data quality', async () => {
  const rows = [
    { id: 1, derivativeName: ' ' },
    { id: 0, derivativeName: 'NIFTY' },
  ]
  const { page, list } = await open('/admin/trades', rows)
  expect(page.text()).toBe('No trades found on this page')
  list.filter({ dataQuality: 'missing_derivative' })
  await flushPromises()
  expect(page.text()).toBe('1')
})
