import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import DashboardV2Header from './DashboardV2Header.vue'
import DashboardV2OpenPositions from './DashboardV2OpenPositions.vue'
import DashboardV2Page from './DashboardV2Page.vue'
import DashboardV2PnlHero from './DashboardV2PnlHero.vue'

vi.mock('vue-router', () => ({ useRoute: () => ({ path: '/dashboard/v2' }), useRouter: () => ({}), RouterLink: {} }))
enableAutoUnmount(afterEach)

const SNAPSHOT = { accountId: 1, isMarketOpen: true }

type Answers = Record<string, (args: Record<string, unknown>) => unknown>

/** Opens the page for a signed-in user. `given` are further answers of the service, by method. */
async function open(given: Answers = {}) {
  const answers: Answers = { getDashboard: () => ({ data: SNAPSHOT }), ...given }
  fakeService(({ body }) => {
    const args = isRecord(body) ? body : {}
    return answers[String(args.method)]?.(args) ?? { data: [] }
  })
  const page = mount(DashboardV2Page, { shallow: true, global: { stubs: { QBtn: true, QIcon: true } } })
  await flushPromises()
  return { page, answers }
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  localStorage.clear()
  setActivePinia(createPinia())
  useAuthStore().accessToken = 'token'
})

it('says when its figures were last replaced, not when it last tried to load them', async () => {
  const { page, answers } = await open()
  const updatedAt = () => page.getComponent(DashboardV2Header).props('updatedAt')
  const first = updatedAt()
  expect(first).toBeInstanceOf(Date)
  answers.getDashboard = () => new Refusal(500)
  page.getComponent(DashboardV2Header).vm.$emit('refresh')
  await flushPromises()
  expect(updatedAt()).toBe(first)
  expect(page.getComponent(DashboardV2Header).props('refreshing')).toBe(false)
})

it('shows only the open trades of the shared list when the open trades fail to load', async () => {
  useTradeListStore().items = [{ id: 1 }, { id: 2, isOrderClosed: true }]
  const { page } = await open({ tradeList: () => new Refusal(500) })
  expect(page.getComponent(DashboardV2OpenPositions).props('trades')).toEqual([{ id: 1 }])
})

it('never shows the figures of one period under the name of the other', async () => {
  localStorage.setItem('dashboard_v2_scope', 'Overall')
  const buckets = (args: Record<string, unknown>) => ({
    data: { ...SNAPSHOT, net: { totalPnL: args.for === 'today' ? 5 : 900 } },
  })
  const { page, answers } = await open({ getDashboard: buckets })
  const hero = page.getComponent(DashboardV2PnlHero)
  const shown = () => [hero.props('scope'), hero.props('strip').net?.totalPnL]
  expect(shown()).toEqual(['today', 5])

  answers.getDashboard = () => new Refusal(500)
  hero.vm.$emit('update:scope', 'overall')
  await flushPromises()
  expect(shown()).toEqual(['today', 5])

  answers.getDashboard = buckets
  hero.vm.$emit('update:scope', 'overall')
  await flushPromises()
  page.getComponent(DashboardV2Header).vm.$emit('refresh')
  await flushPromises()
  expect(shown()).toEqual(['overall', 900])
  expect(localStorage.getItem('dashboard_v2_scope')).toBe('overall')
})

it.each(['today', 'overall'] as const)(
  'shows the period that was pressed last, %s, whatever is asked for and answered meanwhile',
  async (last) => {
    const slow = deferred<void>()
    const { page, answers } = await open()
    answers.getDashboard = async (args) => {
      if (args.for === 'today') return { data: { ...SNAPSHOT, net: { totalPnL: 5 } } }
      await slow.promise
      return { data: { ...SNAPSHOT, net: { totalPnL: 900 } } }
    }
    const hero = page.getComponent(DashboardV2PnlHero)
    hero.vm.$emit('update:scope', 'overall')
    if (last === 'today') hero.vm.$emit('update:scope', 'today')
    page.getComponent(DashboardV2Header).vm.$emit('refresh')
    await flushPromises()
    slow.resolve()
    await flushPromises()
    expect(hero.props('scope')).toEqual(last)
    expect(hero.props('strip').net?.totalPnL).toEqual(last === 'today' ? 5 : 900)
  },
)
