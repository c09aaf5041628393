import { expect, it } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { readFirst, withChanges } from './changes'

const before = { name: 'Calm', active: true, markets: ['nifty', 'sensex'], limit: { lots: 5, budget: 100 } }

it.each([
  ['a field', { name: 'Calmer' }, { active: false }, { name: 'Calmer', active: false }],
  [
    'an entry added to a list',
    { markets: ['nifty', 'sensex', 'bank'] },
    { markets: ['nifty'] },
    { markets: ['nifty', 'bank'] },
  ],
  [
    'an entry taken from a list',
    { markets: ['sensex'] },
    { markets: ['nifty', 'sensex', 'bank'] },
    { markets: ['sensex', 'bank'] },
  ],
  [
    'the order of a list',
    { markets: ['sensex', 'nifty'] },
    { name: 'Other' },
    { name: 'Other', markets: ['sensex', 'nifty'] },
  ],
  [
    'an entry of a map',
    { limit: { lots: 7, budget: 100 } },
    { limit: { lots: 5, budget: 50 } },
    { limit: { lots: 7, budget: 50 } },
  ],
  ['what both have changed', { name: 'Mine' }, { name: 'Theirs' }, { name: 'Mine' }],
])('lays %s over what a colleague has saved meanwhile', (_, own, theirs, expected) => {
  const saved = withChanges({ ...before, ...theirs }, { ...before, ...own }, before)
  expect(saved).toEqual({ ...before, ...expected })
})

it('lets no change go out that would be made in the name of whoever works here next', async () => {
  const record = readFirst(Promise.resolve(before))
  endSession()
  await expect(record).rejects.toThrow('The session has ended')
})
