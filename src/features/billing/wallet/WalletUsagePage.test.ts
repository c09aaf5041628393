import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { Refusal, fakeService } from '@/testing/fakeService'
import type { WalletAnswer } from '@/types/wallet'
import InvoicesPage from '../receipts/InvoicesPage.vue'
import WalletUsagePage from './WalletUsagePage.vue'
import { toPaise } from './walletFigures'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const shell = { template: '<div><slot /></div>' }
const AppChart = {
  props: ['series', 'categories', 'rotate', 'emptyText'],
  template: '<i>{{ series[0].data.length ? `${categories} ${series[0].data} ${rotate}` : emptyText }}</i>',
}
const stubs = {
  QPage: shell,
  QBtn: shell,
  QIcon: true,
  QSkeleton: true,
  QSpinner: true,
  QTooltip: true,
  RouterLink: shell,
  AppChart,
}

let answer: unknown

async function open(page: typeof WalletUsagePage | typeof InvoicesPage) {
  fakeService(() => answer)
  const screen = mount(page, { global: { stubs } })
  await flushPromises()
  const refresh = async () => {
    screen.getComponent({ name: 'PageHeader' }).vm.$emit('refresh')
    await flushPromises()
  }
  return { screen, refresh, text: () => screen.text().replace(/\s+/g, ' ') }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockReturnValue()
})

const days = (count: number, total = 1.005) =>
  Array.from({ length: count }, (_, day) => ({ date: `2026-03-${String(day + 1).padStart(2, '0')}`, total }))

const movement = { id: 1, created_at: '2026-03-05T15:35:00Z', amount: 3 }

it.each<[string, WalletAnswer, string[], string[]]>([
  [
    'a full record',
    {
      main_wallet: { balance: 123456.5, usage: 2_000 },
      reward_balance: 40,
      reward_stats: { lifetime_earned: 900 },
      investment_payouts: {
        total_withdrawn: -250,
        recent: [{ id: 1, plan_name: 'Steady', withdrawn_at: '', net_user_share: -250 }],
      },
      plan: { name: 'Pro' },
      usage_allowance: '1500',
      balance_deductions: [movement],
      reward_list: [movement],
      referral_program: { referred_users_count: 2, has_referrer: true, referrer_display: 'Farah' },
      wallet_rules: { tier: 'pro', fees: { profit: 3, loss: 1.5 } },
      daily_trade_fees: days(2),
    },
    [
      'Main balance ₹1,23,456.50',
      'Reward wallet ₹40.00',
      'Investment P&L ₹-250.00',
      'Pool ₹1,500.00 · Remaining ₹0.00',
      '05 Mar, 09:05 pm−₹3.00',
      '05 Mar, 09:05 pm+₹3.00',
      'Steady—₹-250.00',
      '2 signed up with your code',
      'Referred by Farah',
      'Your fee tier (pro)',
      '01 Mar,02 Mar 1.01,1.01 undefined',
    ],
    ['No fixed pool'],
  ],
  [
    'a plan without a pool, and many days',
    { plan: { name: 'Free' }, daily_trade_fees: days(15) },
    ['No fixed pool on this plan — fees debit your main balance', ' 45'],
    ['Remaining'],
  ],
  [
    'nothing',
    { daily_trade_fees: days(30, 0) },
    ['No fee activity in this window', 'No deductions yet', 'No payouts yet', 'Your fee tier (free)', 'No referrer'],
    ['No fixed pool', 'Pool'],
  ],
])('shows %s', async (_, data, shown, absent) => {
  answer = { data }
  const { screen, text } = await open(WalletUsagePage)
  for (const part of shown) expect(text()).toContain(part)
  for (const part of absent) expect(text()).not.toContain(part)
  const isMetered = Number(data.usage_allowance) > 0
  expect(screen.findAll('[role=meter]').map((meter) => meter.attributes('aria-valuenow'))).toEqual(
    isMetered ? ['100'] : [],
  )
})

it.each([
  [WalletUsagePage, { data: { main_wallet: { balance: 70 } } }, '₹70.00', '₹0.00', 'Could not load usage'],
  [InvoicesPage, { data: { invoices: [{ id: 1, total: 999 }] } }, '₹999', 'No receipts yet', 'could not be loaded'],
])('never shows a failed load as an empty record (case %#)', async (page, full, figure, nothing, failure) => {
  answer = new Refusal(500)
  const { refresh, text } = await open(page)
  expect(text()).toContain(failure)
  expect(text()).not.toContain(nothing)

  answer = full
  await refresh()
  expect(text()).toContain(figure)
  expect(text()).not.toContain(failure)

  answer = { success: false, message: 'no' }
  await refresh()
  expect(text()).toContain(figure)
  expect(text()).toContain(failure)
})

it('rounds to paise', () => expect([1.005, 2.675, 0.004].map(toPaise)).toEqual([1.01, 2.68, 0]))
