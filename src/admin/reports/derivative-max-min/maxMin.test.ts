import { expect, it } from 'vitest'
import { cellText, cellTone } from '@/ui/columns'
import { answerOf } from '@/features/reports/widgets/reportAnswer'
import { captionOf, derivativeColumns, readMaxMin } from './maxMin'

it('shows zeros for a report without totals and lists', () => {
  const report = readMaxMin(answerOf({}))
  expect(captionOf(report)).toBe('Date:  • Total Derivatives: 0 • Total Gain: ₹0.00 • Avg Gain: ₹0.00')
  expect(report.derivatives).toEqual([])
  expect(report.best).toEqual([])
  expect(report.worst).toEqual([])
})

it.each([
  ['-5.5', '-5.50%', 'loss'],
  [0, '+0.00%', 'profit'],
  [12.345, '+12.35%', 'profit'],
])('writes a gain of %s percent as %s', (gain_percent, text, tone) => {
  const { derivatives } = readMaxMin(answerOf({ derivatives: [{ id: 7, gain_percent }] }))
  const column = derivativeColumns.find(({ name }) => name === 'gain_percent')
  const [row] = derivatives
  if (!column || !row) throw new Error('no row')
  expect(cellText(column, row)).toEqual(text)
  expect(cellTone(column, row)).toEqual(tone)
})
