import { expect, it, vi } from 'vitest'
import { isAllowedCheckoutUrl } from './checkoutPage'

it.each([
  ['https://checkout.stripe.com/pay/cs_1', true],
  ['https://eu.checkout.stripe.com/pay', true],
  ['https://checkout.creem.io:8443/x', true],
  ['http://checkout.stripe.com/pay', false],
  ['https://evilcheckout.stripe.com/pay', false],
  ['https://notcreem.io/pay', false],
  ['https://checkout.stripe.com.example/pay', false],
  ['https://checkout.stripe.com@elsewhere.example/pay', false],
  ['javascript:alert(1)//checkout.stripe.com', false],
  ['/pay', false],
  ['', false],
  ['http://localhost:3000/pay', false],
])('may send the page to "%s" for a payment: %s', (address, expected) => {
  expect(isAllowedCheckoutUrl(address)).toBe(expected)
})

it('lets the demo alone play a checkout on its own origin', () => {
  vi.stubEnv('MODE', 'demo')
  expect(isAllowedCheckoutUrl('http://localhost:3000/auth/pay')).toBe(true)
  expect(isAllowedCheckoutUrl('http://localhost:3001/auth/pay')).toBe(false)
})
