import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { List } from '@/shared/loads/useList'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import ApiLogDetails from './ApiLogDetails.vue'
import type { ApiLogFilters } from './apiLogs'
import ApiLogsPage from './ApiLogsPage.vue'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

const stubs = {
  QBtn: true,
  QIcon: true,
  ListScreen: { props: ['list'], template: '<i />' },
  ApiLogDetails: { props: ['modelValue', 'detail', 'withEventsOnly'], template: '<i />' },
}

async function open(address: string) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/dashboard/api-logs', component: { template: '' } }],
  })
  await router.push(address)
  const state = { refuses: false }
  const sent = fakeService(({ path }) => {
    if (state.refuses) return new Refusal(500)
    const version = path.split('by-market-version/')[1]
    return version ? { market_version: decodeURIComponent(version), bot_logs: [] } : { data: [] }
  })
  const page = mount(ApiLogsPage, { global: { plugins: [createPinia(), router], stubs } })
  await flushPromises()
  const list: List<object, ApiLogFilters> = page.getComponent(stubs.ListScreen).props('list')
  /** Returns the requests since its last call. */
  const asked = () =>
    sent.splice(0).map(({ path, params }) => [path.replace('/v1/api-logs', ''), params as Record<string, unknown>])
  return { list, asked, state, router, details: page.getComponent(ApiLogDetails) }
}

const DETAIL = '/by-market-version/a%2Fb'

it('shows in full what its address names, with events only where it says so', async () => {
  const { asked, details } = await open('/dashboard/api-logs?marketVersion=a/b&withEventsOnly=true')
  expect(asked()).toEqual([
    [DETAIL, { withData: true, withBotLogs: true, withEventsOnly: true }],
    ['', { page: 1, per_page: 10, market_version: 'a/b', withEventsOnly: true }],
  ])
  expect(details.props('detail')).toMatchObject({ market_version: 'a/b' })
})

it('writes a chosen version to its address and shows it; taking it off shows nothing new', async () => {
  const { list, asked, details, router } = await open('/dashboard/api-logs')
  asked()
  list.filter({ market_version: 'a/b' })
  await flushPromises()
  expect(router.currentRoute.value.query).toEqual({ marketVersion: 'a/b' })
  expect(asked().map(([path]) => path)).toEqual(['', DETAIL])
  expect(details.props('modelValue')).toBe(true)
  list.filter({ market_version: null })
  await flushPromises()
  expect(router.currentRoute.value.query).toEqual({})
  expect(asked().map(([path]) => path)).toEqual([''])
})

it("asks for the runs alone when the details' switch is pressed, and keeps them when that fails", async () => {
  const { asked, details, state } = await open('/dashboard/api-logs?marketVersion=a/b')
  asked()
  state.refuses = true
  details.vm.$emit('update:withEventsOnly', true)
  await flushPromises()
  expect(asked()).toMatchObject([[DETAIL, { withEventsOnly: true }]])
  expect(details.props('detail')).toMatchObject({ market_version: 'a/b' })
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'Failed to refresh bot logs')
})
