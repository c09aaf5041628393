/*
 * Checks how number settings are judged against their own bounds and a plan's maximum, and how
 * groups of settings sum up those verdicts. Every case starts from the default settings and
 * changes a few, so the expected texts depend on the catalogue's defaults and wording.
 */
import { expect, test } from 'vitest'
import { defaultSettings, type NumberKey, type SettingValues } from './catalogue'
import { blockedBy, exceedsPlan, faultOf, planFault, planHint } from './checks'

const settings = (changed: Partial<SettingValues> = {}): SettingValues => ({ ...defaultSettings(), ...changed })

// The last column tells whether the fault also blocks saving. Capital per trade is measured
// against the default total of 30,000: that amount passes, 30,001 doesn't.
test.each<[NumberKey, number | null, string | null, blocks?: boolean]>([
  ['maxBudgetForBotAction', 1_000_000, null],
  ['maxBudgetForBotAction', 1_000_001, 'Between ₹1,000 and ₹10,00,000', true],
  ['maxBudgetForBotAction', null, 'Required', true],
  ['maxBudgetPerScript', 999, 'Min ₹1,000', true],
  ['maxBudgetPerScript', 30_000, null],
  ['maxBudgetPerScript', 30_001, 'Cannot exceed total capital', true],
  ['maxHedge', 0, 'Required, 1 – 100', true],
  ['allowedLot', null, 'Required, 1 – 10', true],
  ['softTargetProfitPercentage', 100, 'Soft target must be between 0 and 99', true],
  ['safeModeSlotCount', 12, 'Slots must be between 1 and 10', false],
  ['safeModeTargetLoss', null, 'Loss limit must be 0 or greater', true],
  ['safeModeTargetLoss', NaN, 'Loss limit must be 0 or greater', true],
  ['safeModeTargetLoss', -1, 'Loss limit must be 0 or greater', false],
  ['upperRangeLimit', 0, 'Upper range must be greater than 0', false],
  ['upperRangeLimit', 0.5, null],
])('a value for %s of %s has the fault: %s', (key, value, rule, blocks) => {
  const fault = faultOf(key, settings({ [key]: value }))
  expect(fault?.rule ?? null).toBe(rule)
  if (rule) expect(Boolean(fault?.blocks)).toBe(blocks)
})

test('the first fault that blocks a save is told, and faults that only mark a field are left out', () => {
  const values = settings({ maxHedge: 0, maxSlipPercentage: null, safeModeSlotCount: 12 })
  // Capital has no fault, so the search goes on to exits, where `maxHedge` comes before the empty
  // `maxSlipPercentage` and ends it.
  expect(blockedBy(['capital', 'exits'], values)).toBe('Stop loss must be between 1% and 100%.')
  expect(blockedBy(['safeMode', 'orders', 'timing'], values)).toBe('')
  // This setting has no blocking text, so a missing number gets one made from its label.
  expect(blockedBy(['safeMode'], { ...values, safeModeTargetLoss: null })).toBe('Pause at loss needs a number.')
})

test("a default beyond the plan's maximum is marked as well", () => {
  // A limit may arrive as text, 0 is a real maximum, and null means no limit.
  const limits = { maxBudgetForBotAction: '25000', allowedLot: 0, maxHedge: null }
  expect(planFault('maxBudgetForBotAction', 30_000, limits)).toBe('Max 25000 for your plan')
  expect(planHint('maxBudgetForBotAction', limits)).toBe('Plan limit: max ₹25,000')
  // A value equal to the maximum is within the plan.
  expect(planFault('maxBudgetForBotAction', 25_000, limits)).toBeNull()
  expect(planFault('allowedLot', 1, limits)).toBe('Max 0 for your plan')
  expect(planHint('maxHedge', limits)).toBe('')
  expect(exceedsPlan(['capital'], settings(), limits)).toBe(true)
  expect(exceedsPlan(['exits', 'timing'], settings(), limits)).toBe(false)
  expect(exceedsPlan(['capital', 'sizing'], settings(), null)).toBe(false)
})
