import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import StatsPage from '@/admin/investments/stats/StatsPage.vue'
import { leaveFor as leave } from '@/shared/outside/leaveFor'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import type { InvestmentPlan } from '@/types/investment'
import MyInvestmentsPage from './mine/MyInvestmentsPage.vue'
import MyPayoutsPage from './payouts/MyPayoutsPage.vue'
import PlanDetailPage from './plan/PlanDetailPage.vue'
import PlansListPage from './plans/PlansListPage.vue'

const replace = vi.fn(() => Promise.resolve())
let query: Record<string, string>

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn(() => Promise.resolve(false)) }))
vi.mock('@/shared/outside/leaveFor', () => ({ leaveFor: vi.fn() }))
vi.mock('vue-router', async (original) => ({
  ...(await original<object>()),
  useRoute: () => ({ path: '/investment-plans/4', query }),
  useRouter: () => ({ replace }),
}))

const shell = { template: '<div><slot /></div>' }
const QBtn = {
  props: ['label', 'disable', 'loading'],
  template: '<button :disabled="disable || loading" type="button">{{ label }}<slot /></button>',
}
const stubs = {
  QPage: shell,
  QBtn,
  QIcon: true,
  QSkeleton: true,
  QSpinner: true,
  QTooltip: true,
  RouterLink: shell,
  FormDialog: {
    props: ['modelValue', 'busy', 'okLabel'],
    emits: ['submit'],
    template: '<form v-if="modelValue" @submit="busy || $emit(`submit`)"><slot /><i v-if="busy">busy</i></form>',
  },
}

async function open(page: Component, answer: (request: SentRequest) => unknown, props = {}) {
  const sent = fakeService(answer)
  const screen = mount(page, { props, global: { stubs } })
  await flushPromises()
  return {
    sent,
    screen,
    text: () => screen.text().replace(/\s+/g, ' '),
    async press(name: string) {
      const button = screen
        .findAll('button')
        .find((one) => one.text() === name || one.attributes('aria-label') === name)
      await button?.trigger('click')
      await flushPromises()
    },
  }
}

const plan: InvestmentPlan = {
  id: 4,
  name: 'Pool',
  status: 'open',
  is_paper: false,
  total_budget: '20000',
  seat_cost: '2500.50',
  total_seats: 8,
  filled_seats: 5,
}

enableAutoUnmount(afterEach)
beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  localStorage.clear()
  query = {}
  vi.spyOn(console, 'error').mockReturnValue()
})

const payout = { id: 1, investment_plan_id: 4, week_start: '2026-03-02', week_end: '2026-03-06', user_seat_count: 2 }

it.each<[string, Component, unknown, string, string]>([
  ['plans', PlansListPage, [plan], '₹2,501', 'No open investment plans'],
  [
    'investments',
    MyInvestmentsPage,
    { seats: [{ investment_plan_id: 4, seat_count: 2, amount_paid: '99.6' }], stats: { total_seats: 2, net_pnl: -5 } },
    'Plan #42 seats · ₹100 invested',
    'No active investments yet',
  ],
  [
    'payouts',
    MyPayoutsPage,
    [{ ...payout, status: 'held', user_share: -200.5 }],
    'Week: 2/3/2026 - 6/3/2026Seats: 2Plan P&L₹0 Your Share₹-200.5 Withdrawn -',
    'No payouts yet',
  ],
  ['statistics', StatsPage, { total_pnl: -2300.6, total_invested: 1234567 }, '₹-2,301', 'No stats available'],
])('does not say that there are no %s when they could not be loaded', async (_, page, data, shown, none) => {
  let answer: unknown = new Refusal(500)
  const { text, press } = await open(page, () => answer)
  expect(text()).toContain('could not be loaded')
  expect(text()).not.toContain(none)
  expect(text()).not.toContain('0')

  answer = { data }
  await press('Try again')
  expect(text()).toContain(shown)

  answer = new Refusal(500)
  await press('Refresh')
  expect(text()).toContain(shown)
  expect(text()).toContain('could not be loaded')

  answer = { data: null }
  await press('Refresh')
  expect(text()).toContain(none)
})

/** Opens the plan, chooses two seats, and says yes. */
async function buyTwo(purchase: (request: SentRequest) => unknown) {
  let filled = 5
  const screen = await open(
    PlanDetailPage,
    (request) => {
      if (request.verb === 'post') return purchase(request)
      return { data: { plan: { ...plan, filled_seats: filled } } }
    },
    { id: '4' },
  )
  await screen.press('One seat more')
  await screen.press('Proceed to Checkout')
  const confirm = async () => {
    filled = 7
    await screen.screen.get('form').trigger('submit')
    await flushPromises()
  }
  await confirm()
  return { ...screen, confirm }
}

const CHECKOUT = 'https://checkout.stripe.com/pay/1'

it('stays busy until the buyer is back from the checkout, and then offers no second payment', async () => {
  const seen = deferred<void>()
  vi.mocked(leave).mockReturnValue(seen.promise)
  const { sent, text, confirm, screen } = await buyTwo(() => ({ data: { is_paper: false, checkout_url: CHECKOUT } }))
  await confirm()
  expect(sent.filter(({ verb }) => verb === 'post').map(({ body }) => body)).toEqual([{ seat_count: 2 }])
  expect(vi.mocked(leave).mock.calls).toEqual([[CHECKOUT]])
  expect(text()).toContain('busy')
  seen.resolve()
  await flushPromises()
  expect(screen.find('form').exists()).toBe(false)
  expect(text()).toContain('1 avail')
})

it('opens no checkout once the screen was left, and says that nothing is paid', async () => {
  const answer = deferred<unknown>()
  const { screen } = await buyTwo(() => answer.promise)
  screen.unmount()
  answer.resolve({ data: { is_paper: false, checkout_url: CHECKOUT } })
  await flushPromises()
  expect(leave).not.toHaveBeenCalled()
  expect(vi.mocked(notify).mock.calls[0]?.[1]).toContain('your seats are not paid')
})

it('buys nothing when the buyer leaves while the plan is loaded once more, and says so', async () => {
  const read = deferred<unknown>()
  let reads = 0
  const { sent, screen, press } = await open(PlanDetailPage, () => (reads++ ? read.promise : { data: { plan } }), {
    id: '4',
  })
  await press('Proceed to Checkout')
  await screen.get('form').trigger('submit')
  screen.unmount()
  read.resolve({ data: { plan } })
  await flushPromises()
  expect(sent.filter(({ verb }) => verb === 'post')).toEqual([])
  expect(vi.mocked(notify).mock.calls).toEqual([['info', expect.stringContaining('no seats were bought')]])
})

it('sells no seats without a price', async () => {
  const { text, press, screen } = await open(PlanDetailPage, () => ({ data: { plan: { ...plan, seat_cost: null } } }), {
    id: '4',
  })
  expect(text()).toMatch(/The price of a seat is not known.*Total—/)
  await press('Proceed to Checkout')
  await press('#6 Available')
  expect(screen.find('form').exists()).toBe(false)
})

it.each([
  ['a refusal', () => new Refusal(422, { message: 'Sold out.' }), 'Sold out.'],
  ['a refusal without a text', () => new Refusal(422), 'Purchase failed'],
  [
    'an address of somebody else',
    () => ({ data: { checkout_url: 'https://stripe.example/' } }),
    'Invalid checkout destination. Please contact support.',
  ],
])('keeps the order open after %s', async (_, purchase, notice) => {
  const { text } = await buyTwo(purchase)
  expect(vi.mocked(notify).mock.calls).toEqual([['negative', notice]])
  expect(leave).not.toHaveBeenCalled()
  expect(text()).toContain('Total Amount₹5,001')
})

it.each([new Refusal(504), new Refusal(500), { data: null }])(
  'shows the present plan after a purchase answered with %j',
  async (answer) => {
    const { sent, text, screen } = await buyTwo(() => answer)
    expect(vi.mocked(notify).mock.calls[0]?.[1]).toContain('may have been done')
    expect(sent.map(({ verb }) => verb)).toEqual(['get', 'get', 'post', 'get'])
    expect(screen.find('form').exists()).toBe(false)
    expect(text()).toContain('1 avail')
  },
)

it('grants the seats of a paper plan at once', async () => {
  const { text, screen } = await buyTwo(() => ({ data: { is_paper: true } }))
  expect(screen.find('form').exists()).toBe(false)
  expect(text()).toContain('You now own 2 seats in this plan')
  expect(vi.mocked(notify).mock.calls[0]?.[1]).toBe('Successfully purchased 2 seats')
  expect(text()).toContain('Not enough seats available')
})

/** Answers with a plan of which the user holds `seat_count` seats. */
const planWith = (seat_count: number, changes = {}) => ({
  data: {
    plan: { ...plan, total_seats: 20, ...changes },
    user_seat: seat_count ? { seat_count, status: 'pending', created_at: '2026-03-05T15:35:00Z' } : undefined,
  },
})

it('counts seats as bought only once the plan has them, and asks before they are paid for again', async () => {
  let present = planWith(3)
  const service = (request: SentRequest) =>
    request.verb === 'post' ? { data: { is_paper: false, checkout_url: CHECKOUT } } : present
  const come = async () => {
    query = { purchase: 'success', seats: '900' }
    return open(PlanDetailPage, service, { id: '4' })
  }
  const order = async ({ press, screen }: Awaited<ReturnType<typeof open>>) => {
    await press('Proceed to Checkout')
    await screen.get('form').trigger('submit')
    await flushPromises()
  }
  const questions = () =>
    vi
      .mocked(confirmAction)
      .mock.calls.splice(0)
      .map(([{ message }]) => message)

  const first = await come()
  expect(replace).toHaveBeenCalledWith({ path: '/investment-plans/4' })
  expect(first.text()).not.toMatch(/You now own|Have you paid/)
  await first.press('One seat more')
  vi.mocked(leave).mockReturnValueOnce(new Promise(() => undefined))
  await order(first)
  expect(questions()).toEqual([])
  first.screen.unmount()

  const early = await come()
  expect(early.text()).toContain('Have you paid for 2 seats?')
  expect(early.text()).not.toContain('You now own')
  await order(early)
  expect(questions()).toEqual(['If you have paid for 2 seats already, they show here once that is confirmed.'])
  expect(early.sent.filter(({ verb }) => verb === 'post')).toEqual([])
  // The buyer pays a second time all the same. The seats of both payments are expected then.
  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  await early.screen.get('form').trigger('submit')
  await flushPromises()
  expect(early.text()).toContain('Have you paid for 3 seats?')

  present = planWith(5)
  const late = await come()
  expect(late.text()).toMatch(
    /You now own 2 seats in this plan.*Have you paid for 1 seat\?.*Statuspending Purchased05 Mar/,
  )
  const later = (await come()).text()
  expect(later).toContain('Have you paid for 1 seat?')
  expect(later).not.toContain('You now own')
  await late.screen.findAll('a').at(-1)?.trigger('click')
  expect(late.text()).not.toContain('Have you paid')
  expect((await come()).text()).not.toMatch(/You now own|Have you paid/)
})

it('asks about a changed price before it opens a checkout', async () => {
  let present = planWith(0)
  const { sent, screen, press } = await open(PlanDetailPage, () => present, { id: '4' })
  await press('Proceed to Checkout')
  present = planWith(0, { seat_cost: 3_000 })
  await screen.get('form').trigger('submit')
  await flushPromises()
  expect(vi.mocked(confirmAction).mock.lastCall?.[0].message).toBe(
    'The price has changed: it is ₹3,000 for 1 seat now, not ₹2,501.',
  )
  expect(sent.map(({ verb }) => verb)).toEqual(['get', 'get'])
})

it('says when a withdrawal was refused, and loads the payouts anew after each try', async () => {
  let answer: unknown = { success: false, message: 'The week is still open.' }
  const rows = [
    { ...payout, status: 'pending', user_share: '1200.50' },
    { ...payout, id: 2, status: 'withdrawn', user_share: 300 },
  ]
  const { sent, press, text } = await open(MyPayoutsPage, ({ verb }) => (verb === 'post' ? answer : { data: rows }))
  expect(text()).toContain('Total:₹1,200.5')
  await press('Withdraw')
  answer = {}
  await press('Withdraw')
  answer = { success: true }
  await press('Withdraw')
  expect(vi.mocked(notify).mock.calls.map(([, message]) => message)).toEqual([
    'The week is still open.',
    'Withdrawal failed',
    'Payout withdrawn successfully',
  ])
  expect(sent.map(({ verb }) => verb)).toEqual(['get', 'post', 'get', 'post', 'get', 'post', 'get'])
})
