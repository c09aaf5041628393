import { expect, test } from 'vitest'
import { defaultSettings } from '../widgets/settings/catalogue'
import { reviewRows, summaryRows } from './summary'

test.each([
  [{}, '+₹1,500 / -₹0', 'Off', 'Off'],
  [{ safeModeTargetProfit: null, safeModeTargetLoss: 2500.5 }, '— / -₹2,500.5', 'Off', 'Off'],
  [{ safeModeTargetLoss: NaN, softTargetProfitPercentage: null }, '+₹1,500 / —', '—', '—'],
  [
    { softTargetProfitPercentage: 60, softTargetHoldMinutes: 15 },
    '+₹1,500 / -₹0',
    '60% of target, hold 15 min',
    '60% / hold 15 min',
  ],
])('with %o the summary writes safe mode as %s', (changed, safeMode, reviewed, short) => {
  const form = { name: '', demateAccountId: null, enableMarkets: [], ...defaultSettings(), ...changed }
  const value = (rows: typeof reviewRows, label: string) => rows(form).find((row) => row.label === label)?.value
  expect([reviewRows, summaryRows].map((rows) => value(rows, 'Safe mode'))).toEqual([safeMode, safeMode])
  expect(value(reviewRows, 'Soft target pause')).toBe(reviewed)
  expect(value(summaryRows, 'Soft target pause')).toBe(short)
})
