import { expect, it } from 'vitest'
import { copyName, nameProblem } from './copyName'

const long = 'Nifty Morning Momentum With Hedge And Slow Exit #12'.slice(0, 50)
const copies = Array.from({ length: 99 }, (_, at) => (at ? `Bot (Copy ${at + 1})` : 'Bot (Copy)'))

it.each([
  ['Nifty Morning 1', [], 'Nifty Morning 1 (Copy)'],
  ['Nifty', ['NIFTY (COPY)', 'nifty (copy 2)'], 'Nifty (Copy 3)'],
  [' ', [], 'Bot (Copy)'],
  [long, [], 'Nifty Morning Momentum With Hedge And Slow (Copy)'],
  ['Bot', copies, 'Bot (Copy 99)'],
])('proposes a free name for a copy of %j', (source, taken, name) => {
  expect(copyName(source, taken)).toBe(name)
  expect(name.length).toBeLessThanOrEqual(50)
})

it.each([
  ['  ', 'Bot name is required.'],
  ['x'.repeat(51), 'Bot name may not be greater than 50 characters.'],
  ['Bot-2', 'Bot name may only contain letters, numbers, spaces and symbols ( ) #.'],
  [' SCALPER ', 'A bot with this name already exists.'],
  ['Scalper #2 (Copy)', null],
])('finds what is wrong with the name %j', (name, problem) => {
  expect(nameProblem(name, ['Scalper'])).toBe(problem)
})
