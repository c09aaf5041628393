import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { usePlanStore } from '@/stores/planStore'
import CloseManualTradeDialog from './CloseManualTradeDialog.vue'
import ConfirmTradeDialog from './ConfirmTradeDialog.vue'

const slots = { template: '<div><slot /></div>' }
const stubs = {
  FormDialog: slots,
  QToggle: { props: ['disable'], template: '<input type="checkbox" :disabled="disable" />' },
  QBtn: true,
  IconButton: true,
  NumberField: true,
}
const script = {
  id: 1,
  name: 'NIFTY',
  script: 'X',
  strikePrice: 1,
  cost: 1,
  pnl: 0,
  pnlInPercentage: 0,
  type: 'CE',
  lotSize: 75,
}

beforeEach(() => setActivePinia(createPinia()))

it('offers live orders by hand only where the plan allows them, and says why not', async () => {
  const dialog = mount(ConfirmTradeDialog, {
    props: {
      modelValue: true,
      quantity: 1,
      isLive: false,
      tradeType: 'buy',
      script,
      pricedAt: null,
      estimate: { cost: 1, remaining: 1, afterTrade: 0 },
      invested: 0,
      isBudgetKnown: true,
      areBudgetsEntered: true,
      loading: false,
      canOpen: true,
      busy: false,
      held: 0,
    },
    global: { stubs },
  })
  const plan = usePlanStore()
  const isOffered = () => !('disabled' in dialog.get('input').attributes())
  plan.setFromApi({ isLiveAllowed: false })
  await dialog.vm.$nextTick()
  expect(isOffered()).toBe(false)
  expect(dialog.text().includes(plan.whyNotLive)).toBe(true)
  plan.setFromApi({ isLiveAllowed: true })
  await dialog.vm.$nextTick()
  expect(isOffered()).toBe(true)
  expect(dialog.text().includes(plan.whyNotLive)).toBe(false)
})

it.each([
  [false, false],
  [true, true],
  // The service hasn't told whether the trade is live, and decides for itself.
  [undefined, true],
])('a trade whose live mark is %s can be closed with a live order: %s', (isLive, canBe) => {
  const dialog = mount(CloseManualTradeDialog, {
    props: { modelValue: true, isLive: isLive === true, trade: { id: 1, isLive }, busy: false, isGone: false },
    global: { stubs },
  })
  expect('disabled' in dialog.get('input').attributes()).toBe(!canBe)
})
