import { expect, it } from 'vitest'
import { withChosen } from './fields'

const markets = [{ value: 'nifty_50', label: 'Nifty 50' }]

it.each([
  ['a key that has gone', markets, ['nifty_50', 'sensex'], ['Nifty 50', 'sensex (no longer offered)']],
  ['the number of a record that is not listed', [{ value: 1, label: 'Meera' }], 7, ['Meera', '#7']],
  ['a key before there is any option', [], 'sensex', ['sensex']],
  ['no choice', markets, null, ['Nifty 50']],
])('lists the options together with %s', (_, options, chosen, labels) => {
  expect(withChosen(options, chosen).map(({ label }) => label)).toEqual(labels)
})
