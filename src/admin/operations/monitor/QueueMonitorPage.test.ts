import { flushPromises, shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { List } from '@/shared/loads/useList'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import type { ChartSeries } from '@/ui/chart/chart'
import { metrics } from './queueAlerts'
import QueueMonitorPage from './QueueMonitorPage.vue'

vi.mock('@/shared/steps/notify')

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

it('keeps the alerts on screen when a refresh fails, but not after a change of the filters', async () => {
  let isUp = true
  const { sent, list } = await open(() => (isUp ? { data: { items, total: '1' } } : new Refusal(500)))
  expect(list.rows).toEqual(items)
  expect(list.total).toBe(1)
  isUp = false
  await list.load()
  expect(list.rows).toEqual(items)
  list.filter({ queue_name: 'emails' })
  await flushPromises()
  expect(list.rows).toEqual([])
  expect(Boolean(list.failed)).toBe(true)
  expect(sent.at(-1)?.body).toEqual({
    method: 'adminQueueMonitorList',
    per_page: 50,
    page: 1,
    for_chart: true,
    chart_period: '24h',
    queue_name: 'emails',
  })
})

it('drops the chosen queue once it has no spikes, since nobody could deselect it', async () => {
  const spike = (queue_name: string) => ({ queue_name, x: 60_000, pending: 90, workers: 1, memory_mb: 300 })
  let daily: unknown = [spike('a'), spike('b')]
  fakeService(() => ({ data: { items, total: 1, daily_chart_data: daily, chart_data: [spike('a'), spike('b')] } }))
  const slots = { template: '<div><slot name="actions" /><slot /></div>' }
  const stubs = {
    ListScreen: { props: ['list'], ...slots },
    Panel: slots,
    QSelect: { name: 'Queue', template: '<i />' },
  }
  const page = shallowMount(QueueMonitorPage, { global: { stubs } })
  await flushPromises()
  const charts = () =>
    page.findAllComponents({ name: 'AppChart' }).map((chart) => (chart.props('series') as ChartSeries[])[0]?.data)
  page.getComponent({ name: 'Queue' }).vm.$emit('update:modelValue', 'b')
  await flushPromises()
  expect(charts()).toEqual([
    [[60_000, 90]],
    [
      [60_000, 90],
      [60_000, null],
    ],
  ])
  daily = { 1: spike('b') }
  await (page.getComponent(stubs.ListScreen).props('list') as List).load()
  expect(charts().map((data) => data?.length)).toEqual([4])
})

it('marks the period of the figures on screen, even when another period fails to load', async () => {
  let isUp = true
  const point = { queue_name: 'a', x: 60_000, pending: 90, workers: 1, memory_mb: 300 }
  fakeService(() => (isUp ? { data: { items, total: 1, chart_data: [point] } } : new Refusal(500)))
  const slots = { template: '<div><slot name="actions" /><slot /></div>' }
  const page = shallowMount(QueueMonitorPage, {
    global: { stubs: { ListScreen: slots, Panel: slots, QSpinner: true } },
  })
  await flushPromises()
  const tabs = page.getComponent({ name: 'SegmentTabs' })
  const choose = async (period: string) => {
    tabs.vm.$emit('update:modelValue', period)
    await flushPromises()
    return tabs.props('modelValue')
  }
  expect(await choose('3d')).toBe('3d')
  isUp = false
  expect(await choose('7d')).toBe('3d')
})

it('draws no line from one queue to another', () => {
  const point = (minute: number, queue_name: string, memory_mb: number) => ({
    x: new Date(minute * 60_000).toISOString(),
    queue_name,
    pending: 1,
    workers: 1,
    memory_mb,
  })
  const [, , memory] = metrics([point(1, 'a', 300), point(1, 'b', 643.06), point(2, 'a', 310)])
  expect(memory?.data).toEqual([
    [60_000, 300],
    [120_000, 310],
    [120_000, null],
    [60_000, 643.1],
    [60_000, null],
  ])
})
