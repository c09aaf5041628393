import { expect, it } from 'vitest'
import { countryFlag } from './countryFlags'

it.each([
  [' in ', '🇮🇳'],
  ['INDIA', '🇮🇳'],
  ['Dubai', '🇦🇪'],
  ['united kingdom', '🇬🇧'],
  ['Atlantis', ''],
  ['12', ''],
  [null, ''],
])('the flag of %j is %s', (place, flag) => expect(countryFlag(place)).toBe(flag))
