import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { usePlanStore } from '@/stores/planStore'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import PlanUpgradePage from './PlanUpgradePage.vue'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('quasar', async (original) => ({
  ...(await original<object>()),
  useQuasar: () => ({ screen: { lt: { sm: false } } }),
}))

const shell = { template: '<div><slot /></div>' }
const stubs = {
  QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
  QIcon: true,
  QSlider: true,
  QSkeleton: true,
  QSpinner: true,
  QTooltip: true,
  CancelDialog: true,
  QPage: shell,
  RouterLink: shell,
}

const pro = { id: 3, name: 'Pro', cost: 2_499, isLiveAllowed: true, maxBotLimit: 15, status: true }
const hidden = { id: 4, name: 'Old', cost: 10, status: false }
const wallet = { main_wallet: { balance: 7 }, reward_list: [{ id: 1, created_at: '2026-03-05', amount: '9' }] }

async function open(answers: Record<string, unknown>) {
  const service = fakeMethods({
    getPlan: {},
    getDashboard: { data: { accountId: 1, planId: 3, planName: 'Pro' } },
    ...answers,
  })
  const screen = mount(PlanUpgradePage, { global: { stubs } })
  await flushPromises()
  const press = async (name: string) => {
    await screen
      .findAll('button, a')
      .find((button) => button.text() === name)
      ?.trigger('click')
    await flushPromises()
  }
  const asked = () => service.requests.splice(0).map(({ body }) => body.method)
  return { ...service, press, asked, text: () => screen.text().replace(/\s+/g, ' ') }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockReturnValue()
})

it('never shows a wallet that could not be loaded as an empty one', async () => {
  const { answers, press, text } = await open({
    getAvailablePlans: { data: [pro] },
    getWalletUsageAndBalances: new Refusal(500),
  })
  expect(text()).toContain('Failed to load wallet data')
  expect(text()).not.toMatch(/₹0\.00|No deductions yet/)
  answers.getWalletUsageAndBalances = { data: wallet }
  await press('Try again')
  expect(text()).toMatch(/Main balance ₹7\.00 ?Total usage ₹0\.00.*No deductions yet.*\+₹0\.00/)
})

it('keeps the plans when they can’t be refreshed, and counts and compares the hidden ones too', async () => {
  const { answers, asked, press, text } = await open({
    getAvailablePlans: { data: { plans: [pro, hidden] } },
    getWalletUsageAndBalances: { data: wallet },
  })
  expect(text()).toMatch(/^Plans 2 ?No active plan/)
  expect(text().match(/Upgrade Now/g)).toHaveLength(1)
  expect(text()).toMatch(/Compare all plans.*Old/)
  expect(text()).toContain('clears existing paper trading data')
  asked()

  answers.getAvailablePlans = { data: { subscription: null } }
  await press('Refresh')
  expect(asked()).toEqual(['getAvailablePlans'])
  expect(notify).toHaveBeenCalledWith('negative', 'Failed to load plans')
  expect(text()).toMatch(/^Plans 2/)
})

it('bills a term that has no price of its own at the plan’s', async () => {
  const terms = [
    { id: 31, label: '1 Month', cost: null },
    { id: 32, label: '1 Year', cost: 20_000 },
  ]
  const { text } = await open({ getAvailablePlans: { data: [{ ...pro, terms }] } })
  expect(text()).toContain('Billed ₹2,499')
})

it('loads the account anew when the user has another plan than the other screens show', async () => {
  usePlanStore().setFromApi({ planId: 1, planName: 'Free' })
  const { asked, press } = await open({
    getAvailablePlans: { data: { plans: [pro], currentPlan: pro } },
    getWalletUsageAndBalances: { data: wallet },
    getPlan: { data: { planId: 3, planName: 'Pro' } },
  })
  expect(asked()).toEqual(expect.arrayContaining(['getPlan', 'getDashboard']))
  expect(usePlanStore().planName).toBe('Pro')
  await press('Refresh')
  expect(asked()).toEqual(['getAvailablePlans'])
})
