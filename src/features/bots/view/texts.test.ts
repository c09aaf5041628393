import { describe, expect, it, test } from 'vitest'
import type { ProfitabilityBucket } from '@/types/botReports'
import { changeAge, valueText } from './activity/changeTexts'
import { scriptFigures } from './activity/scripts'
import { bestDayColor, extremeDays, marketSeries } from './charts/dayResults'
import { SETTING_COLUMNS, settingText } from './configuration/settingRows'
import { metricsOf } from './metrics/metrics'
import { newChallenge, quickActionsOf } from './quick-actions/quickActions'

test.each([
  ['minProfitPercentage', 18, '18%'],
  ['softTargetHoldMinutes', 30, '30'],
  ['maxBudgetPerScript', 15_000, '₹15,000'],
  ['allowedLot', 2, '2'],
  ['isLive', false, 'OFF'],
  ['isRoot', 1, 'ON'],
  ['riskLevel', null, '—'],
  ['other', { a: 1 }, '{"a":1}'],
])('a change of %s to %s reads %s', (name, value, text) => expect(valueText(name, value)).toBe(text))

test('the age of a change is worked out in Indian time', () => {
  const now = Date.parse('2026-03-14T12:00:00+05:30')
  const ages = ['2026-03-14 11:59:30', '2026-03-14 11:58:30', '2026-03-14T05:30:00Z', '2026-03-12 12:00:00', '']
  expect(ages.map((text) => changeAge(text, now))).toEqual(['just now', '1m ago', '1h ago', '2d ago', ''])
})

describe('the row of a watched contract', () => {
  it.each([
    [{ upTrend: true, downTrend: 5 }, 'UP'],
    [{ upTrend: 3, downTrend: 3 }, 'DOWN'],
    [{}, 'DOWN'],
  ])('with the trend %j shows %s', (trend, text) => expect(scriptFigures({ id: 1, ...trend }).trend.text).toBe(text))

  it('marks a loss by its colour alone, and a fluctuation by its sign', () => {
    const { pnl, fluctuation } = scriptFigures({ id: 1, pnl: -250.6, fluctuation: '-1.25' })
    expect(pnl).toEqual({ text: '₹251', tone: 'loss' })
    expect(fluctuation).toBe('-1.3%')
    expect(scriptFigures({ id: 1, fluctuationPercentage: 0 }).fluctuation).toBe('+0.0%')
  })
})

test('the worth of a slot is the target divided by 1 to 10 slots', () => {
  const row = SETTING_COLUMNS.flatMap(({ rows }) => rows).find(({ key }) => key === 'safeModeSlotCount')
  const text = (safeModeSlotCount: number | null) =>
    row && settingText(row, { id: 1, safeModeTargetProfit: 1500, safeModeSlotCount })
  expect([text(4), text(null), text(20)]).toEqual(['4 × ₹375', '4 × ₹375', '20 × ₹150'])
})

test('open trades are mentioned only while there are any', () => {
  const openIn = (openTradeCount: number) =>
    metricsOf({ id: 1 }, { id: 1, openTradeCount, openProfitTradeCount: 1 }).flatMap(({ open }) => open?.label ?? [])
  expect(openIn(0)).toEqual([])
  expect(openIn(2)).toEqual(['Unbooked (2 open)', 'Open 2'])
})

test('the highest result of a day below 0 is a loss, and the lowest of a day above 0 is a gain', () => {
  const extremesOf = (amount: number, share: number) => {
    const today = { id: 1, maxProfit: amount, maxProfitInPercentage: share }
    return metricsOf({ ...today, minProfit: amount, minProfitInPercentage: share }, { id: 1 }).at(-1)?.figures
  }
  const loss = { tone: 'loss' }
  const gain = { value: '+₹50 (2.5%)', tone: 'profit' }
  expect(extremesOf(-50, -2.5)).toMatchObject([
    { ...loss, value: '-₹50 (-2.5%)' },
    { ...loss, value: '-₹50 (2.5%)' },
  ])
  expect(extremesOf(50, 2.5)).toMatchObject([gain, gain])
})

describe('the charts', () => {
  const day = (day: string, totalProfitAndLoss: number, maxProfit: number | null, maxLoss: number | null) =>
    ({ day, totalProfitAndLoss, maxProfit, maxLoss }) as ProfitabilityBucket

  it('name the first of equal days as the best, and none where no day has a value', () => {
    const days = [day('Monday', 5, 9, null), day('Tuesday', 5, 9, -4), day('Friday', 1, null, -1234.5)]
    expect(extremeDays(days).map(({ text }) => text)).toEqual(['Monday: ₹9.00', 'Friday: ₹-1,234.50'])
    expect(extremeDays([day('Monday', 5, null, null)])).toEqual([])
    const color = bestDayColor(days)
    expect(color(5, 0)).not.toBe(color(5, 1))
    expect(bestDayColor([day('Monday', -1, null, null)])(-1, 0)).toBe('loss')
  })

  it('count a missing market as 0, and keep a market that the client does not know', () => {
    const rows = [{ markets: { sensex: 5 } }, { markets: { gold: -2 } }].map((row) => ({
      dayShort: '1',
      count: 1,
      ...row,
    }))
    expect(marketSeries(rows).map(({ name, data, total }) => [name, data, total])).toEqual([
      ['Sensex', [5, 0], 5],
      ['gold', [0, -2], -2],
    ])
  })
})

test('the sum before a quick action has four different answers, one of them right', () => {
  for (let round = 0; round < 200; round++) {
    const { a, b, sum, choices } = newChallenge()
    expect(a + b).toEqual(sum)
    expect(new Set(choices).size).toBe(4)
    expect(choices.includes(sum)).toBe(true)
    expect(choices.every((choice) => choice >= 1 && choice <= 18)).toBe(true)
  }
  const actions = quickActionsOf(false, 'all')
  expect(new Set(actions.map(({ key }) => key)).size).toBe(actions.length)
  const idle = actions.filter(({ disable }) => !disable?.({ id: 1 }))
  expect(idle.map(({ label }) => label)).toEqual(['Trading', "Reset Today's Trades", 'Reset All Trades'])
})
