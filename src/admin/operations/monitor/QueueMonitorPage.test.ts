import { flushPromises, shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { List } from '@/shared/useList'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import QueueMonitorPage from './QueueMonitorPage.vue'

vi.mock('@/shared/notify')

const items = [{ id: 1, queue_name: 'default', pending_count: 80, threshold: 50 }]

async function open(answer: (request: SentRequest) => unknown) {
  const sent = fakeService(answer)
  const page = shallowMount(QueueMonitorPage, { global: { stubs: { QSelect: true, QSpinner: true, QIcon: true } } })
  await flushPromises()
  const list = page.getComponent({ name: 'ListScreen' }).props('list') as List<
    object,
    { min_pending: number; queue_name: string }
  >
  return { sent, page, list }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockReturnValue()
})

it('keeps alerts when they cannot be refreshed, but none of other filters', async () => {
  let isUp = true
  const { sent, list } = await open(() => (isUp ? { data: { items, total: '1' } } : new Refusal(500)))
  expect([list.rows, list.total]).toEqual([items, 1])
  isUp = false
  await list.load()
  expect(list.rows).toEqual(items)
  list.filter({ queue_name: 'emails' })
  await flushPromises()
  expect([list.rows, Boolean(list.failed)]).toEqual([[], true])
  expect(sent.at(-1)?.body).toEqual({
    ...{ method: 'adminQueueMonitorList', per_page: 50, page: 1, for_chart: true, chart_period: '24h' },
    queue_name: 'emails',
  })
})
