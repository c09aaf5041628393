import { describe, expect, it } from 'vitest'
import type { Trade } from '@/types/trade'
import type { TradeLogData } from '@/types/tradeLog'
import { closeSummary } from './closeSummary'

const trade: Trade = { id: 1, openLtp: '10', totalInvest: 150 }
const rules = (conditionsMet: Record<string, unknown> = {}) => ({ schema: 'a || b', conditionsMet })
const summary = (record: TradeLogData) => closeSummary(record, trade)

describe('the reason for closing a trade', () => {
  it.each<[string, TradeLogData, object | undefined]>([
    ['is unknown without diagnostics and conditions', { closeDecision: { reason: 'hard_stop_loss' } }, undefined],
    ['is told by its key', { closeDiagnostics: { reason: 'is_deep_loss' } }, { label: 'Deep loss exit', isOld: false }],
    [
      'is told in the service’s own words where it has any',
      { closeDiagnostics: { reason: 'x', label: 'Own words', side: 'loss' } },
      { label: 'Own words', side: 'loss' },
    ],
    [
      'is the same for all kinds of trailing stop',
      { closeDiagnostics: { reason: 'trailingStopTier2' } },
      { label: 'Trailing stop — profit faded from peak' },
    ],
    [
      'is an unknown key in readable words',
      { closeDiagnostics: { reason: 'my_custom:rule' } },
      { label: 'My custom rule' },
    ],
    ['is said to be missing', { closeDiagnostics: {} }, { label: 'Close reason not recorded', schemaMatched: false }],
    [
      'is the first true condition of an older record',
      { onLossCloseConditions: rules({ other: true, isDeepLoss: true, isTimeRemaining: true }) },
      { label: 'Is Deep Loss', schemaMatched: true, isOld: true, side: 'profit', schema: 'a || b' },
    ],
    [
      'counts as a loss when a flag says so',
      { onProfitCloseConditions: rules({ inProfit: false }), closeDecision: { side: 'profit' } },
      { side: 'loss' },
    ],
    [
      'counts as a loss when the decision says so',
      { onProfitCloseConditions: rules(), closeDecision: { side: 'loss' } },
      { side: 'loss' },
    ],
  ])('%s', (_, record, expected) => {
    if (expected) expect(summary(record)).toMatchObject(expected)
    else expect(summary(record)).toBeUndefined()
  })

  it('comes from the rules for profits first, and the condition that matched is marked', () => {
    const told = summary({
      onProfitCloseConditions: {
        schema: { any: ['x'] },
        conditionsMet: { isMinProfitCrossed: true, count: 1234.5, rawValues: 1, list: [] },
      },
      onLossCloseConditions: rules(),
    })
    expect(told?.schema).toBe('{\n  "any": [\n    "x"\n  ]\n}')
    expect(told?.flags).toMatchObject([
      { label: 'isMinProfitCrossed', value: 'True', isMatch: true },
      { label: 'count', value: '1,234.5', isMatch: false },
    ])
  })
})

describe('decision values', () => {
  const rows = (record: TradeLogData) => summary(record)?.decisions.map(({ label, value }) => `${label}: ${value}`)

  it('are the recorded ones alone where there are any', () => {
    const raw = { armed: true, cost: 1234.5, nothing: null, empty: '', deep: {} }
    expect(rows({ closeDiagnostics: { raw }, currentRate: 5, breakevenFloor: { floor: 1 } })).toEqual([
      'Floor armed: Yes',
      'Cost: ₹1,234.50',
    ])
  })

  it('are gathered from several places of an older record, the first to name one winning', () => {
    const record: TradeLogData = {
      closeDecision: { context: { pnl: 5, plan: {} } },
      breakevenFloor: { pnl: 6, floor: 7 },
      currentRate: 8,
      onLossCloseConditions: rules({ isDeepLoss: false, name: 'text', exitPlan: 3 }),
    }
    expect(rows(record)).toEqual([
      'P&L: ₹5.00',
      'Breakeven floor: ₹7.00',
      'Current rate: ₹8.00',
      'Open LTP: ₹10.00',
      'Invested: ₹150.00',
      'Is Deep Loss: No',
    ])
  })
})
