import { expect, it } from 'vitest'
import { returnAddress } from './standInPage'

it.each([
  ['login', false, '/login?a=1'],
  ['/account/profile', false, '/account/profile?a=1'],
  ['//evil.example', false, '/login?a=1'],
  ['https://evil.example/', false, '/login?a=1'],
  ['signup', true, 'orvixbot://app/signup?a=1'],
])('leads back from another site only to a path of the client: %s', (returnTo, isPhoneApp, address) => {
  expect(returnAddress(returnTo, isPhoneApp, { a: '1' })).toBe(address)
})
