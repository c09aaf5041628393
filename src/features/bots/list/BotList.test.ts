import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { useList } from '@/shared/loads/useList'
import { noStats } from '@/stores/botListStore'
import { deferred } from '@/testing/deferred'
import { fakeService } from '@/testing/fakeService'
import type { Bot, BotFilters } from '@/types/bot'
import BotList from './BotList.vue'
import type { BotSource } from './sources'
import { useReusedRows } from './reusedRows'

vi.mock('quasar', async (load) => ({ ...(await load<object>()), useQuasar: () => ({ screen: { lt: { sm: false } } }) }))
vi.mock('vue-router', () => ({ useRoute: () => ({ path: '/bots' }), RouterLink: {} }))

const sourceOf = (load: () => Promise<object>): BotSource => ({
  list: useList<Bot, BotFilters, object>(load, { immediate: false }),
  stats: ref(noStats()),
  record: 'bot',
  save: vi.fn(),
})

const stubs = Object.fromEntries(['QPage', 'QBtn', 'QIcon', 'QSpinner', 'RouterLink'].map((name) => [name, true]))

beforeEach(() => setActivePinia(createPinia()))

it('loads no bots for a list that was left while the account was loading', async () => {
  const snapshot = deferred<unknown>()
  fakeService(({ body }) => {
    if (JSON.stringify(body).includes('getDashboard')) return snapshot.promise
    return { data: {} }
  })
  const load = vi.fn(() => Promise.resolve({}))
  const open = () =>
    mount(BotList, {
      props: { title: 'Bots', emptyTitle: 'None', emptyText: '', basePath: '/bots', source: sourceOf(load) },
      shallow: true,
      global: { stubs },
    })
  const left = open()
  const shown = open()
  await flushPromises()
  left.unmount()
  snapshot.resolve({ data: { accountId: 1, isMarketOpen: true } })
  await flushPromises()
  expect(load).toHaveBeenCalledOnce()
  shown.unmount()
})

it('keeps the same object for a bot that a refresh has not changed', () => {
  const answer = (pnl: number): Bot[] => [
    { id: 1, safeStats: { todayTrades: 1 } },
    { id: 2, netProfitAndLoss: pnl },
  ]
  const bots = ref(answer(10))
  const rows = useReusedRows(() => bots.value)
  const [steady, moving] = rows.value
  bots.value = answer(20).reverse()
  expect(rows.value[1]).toBe(steady)
  expect(rows.value[0]).not.toBe(moving)
  expect(rows.value[0]).toEqual({ id: 2, netProfitAndLoss: 20 })
})
