import { expect, it } from 'vitest'
import { answerOf } from './reportAnswer'
import { cardsOf, figuresOf, readCapitalGrowth, returnsByDay } from './capitalGrowth'

it.each([
  [undefined, [], [['₹0.00'], ['₹0.00', 'neutral'], ['0%', 'neutral'], ['₹0.00']]],
  [
    { total_investment: 500, total_returns: -1234.5, return_percentage: 12.3456, peak_investment: '500' },
    [['₹500.00'], ['₹-1,234.50', 'loss'], ['12.3456%', 'profit'], ['₹500.00']],
    [['₹500.00'], ['₹-1,234.50', 'loss'], ['12.3456%', 'profit'], ['₹500.00']],
  ],
  [
    { total_investment: 500 },
    [['₹500.00'], ['₹0.00', 'profit'], ['0%', 'profit'], ['₹0.00']],
    [['₹500.00'], ['₹0.00', 'neutral'], ['0%', 'neutral'], ['₹0.00']],
  ],
])('shows %j in the head and on the cards', (summary, head, cards) => {
  const growth = readCapitalGrowth(answerOf({ summary }))
  const told = ({ value, tone }: { value: string | number; tone?: string }) => (tone ? [value, tone] : [value])
  expect(figuresOf(growth).map(told)).toEqual(head)
  expect(cardsOf(growth).map(told)).toEqual(cards)
  expect(returnsByDay(growth, '%').format?.(12.3456)).toBe('12.35%')
})
