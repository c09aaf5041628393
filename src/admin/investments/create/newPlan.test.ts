import { expect, it } from 'vitest'
import { emptyPlan, fieldsFor, isComplete, planIn, seatCost } from './newPlan'

const filled = () => ({
  ...emptyPlan(),
  name: ' Pool ',
  investment_admin_account_id: 4,
  bot_name: 'Runner',
  enableMarkets: ['sensex', 'nifty_50'],
})

it('sends the plan with all settings of its bot, an unrounded seat price and an empty text for an emptied number', () => {
  const sent = planIn({ ...filled(), seat_count: 7, minProfitPercentage: null })
  expect(sent).toEqual({
    name: ' Pool ',
    description: '',
    is_paper: false,
    seat_count: 7,
    seat_cost: 30_000 / 7,
    investment_admin_account_id: 4,
    bot_config: {
      name: 'Runner',
      enableMarkets: 'sensex,nifty_50',
      allowedLot: 1,
      minProfitPercentage: '',
      maxOrderExecute: 10,
      maxBudgetPerScript: 5_000,
      maxHedge: 8,
      maxSlipPercentage: 8,
      maxHoldingTime: 0,
      upperRangeLimit: 600,
      lowerRangeLimit: 600,
      riskLevel: null,
      safeModeTargetProfit: 1_500,
      flatTargetProfit: 0,
      exitIfLossInLast: 5,
      checkTimeForExit: 30,
      offWithMarket: true,
      hasPauseNewLotAdd: true,
      isAutoSafeModeOn: false,
      carryForwardTrade: false,
      autoScriptBudget: false,
      isSellOn: false,
      isBuyOn: true,
      manualTradeOn: false,
    },
  })
})

it.each([
  [{}, true],
  [{ name: '  ' }, false],
  [{ bot_name: '' }, false],
  [{ total_budget: null }, false],
  [{ seat_count: 0 }, false],
  [{ investment_admin_account_id: null }, false],
  [{ enableMarkets: [] }, false],
  [{ allowedLot: null }, false],
  [{ maxBudgetPerScript: 0 }, false],
  [{ maxHedge: null }, true],
])('with %j the plan is complete: %s', (change, complete) => {
  expect(isComplete({ ...filled(), ...change })).toBe(complete)
})

it('has no seat price without seats', () => {
  expect([null, '', 0, 6].map((seat_count) => seatCost({ total_budget: 30_000, seat_count }))).toEqual([0, 0, 0, 5_000])
})

it.each([
  [null, 'Required'],
  [10, undefined],
  [11, 'Must be between 1 and 10'],
])('keeps the lots within the bounds of a bot: %s', (lots, fault) => {
  const field = fieldsFor(emptyPlan(), [], []).parameters.find(({ name }) => name === 'allowedLot')
  const verdicts = (field?.rules ?? []).map((rule) => typeof rule === 'function' && rule(lots, {} as never))
  expect(verdicts.find((verdict) => verdict !== true)).toBe(fault)
})
