import { expect, test } from 'vitest'
import { cardOf, masked } from './demateAccountCard'

test.each([
  [null, false, ''],
  ['12345678', false, '12345678'],
  ['12345678', true, '********'],
  [123456789, false, '1234*6789'],
  ['a'.repeat(20), false, `aaaa${'*'.repeat(12)}aaaa`],
  ['a'.repeat(40), true, `aaaa${'*'.repeat(20)}aaaa`],
])('shows the credential %s (secret: %s) as "%s"', (value, secret, shown) => {
  expect(masked(value, { secret })).toBe(shown)
})

test.each([
  [{ demate_provider_key: 'kotak' }, { keyLabel: 'Consumer Key', isKeySecret: true, logo: '/img/brokers/kotak.svg' }],
  [{ broker: 'alice_blue' }, { keyLabel: 'App Code', isKeySecret: false, provider: 'Upstox' }],
  [{ demate_provider_key: 'unknown' }, { keyLabel: 'API Key', logo: null, isConnected: false }],
  [{ accessToken: 'T' }, { isConnected: false, logo: '/img/brokers/upstox.svg' }],
  [{ accessToken: 'T', demate_provider_id: 'U1' }, { isConnected: true }],
])('reads the card of an account with %o', (given, shown) => {
  expect(cardOf({ id: 1, name: 'Mine', ...given })).toMatchObject(shown)
})
