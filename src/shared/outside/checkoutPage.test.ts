import { expect, it, vi } from 'vitest'
import { showPage } from '@/testing/showPage'
import { isAllowedCheckoutUrl, leaveFor } from './checkoutPage'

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

it('ends its wait for the way back once the page is seen again', async () => {
  const assign = vi.spyOn(window.location, 'assign').mockReturnValue()
  const seen = vi.fn()
  const left = leaveFor('https://creem.io/pay').then(seen)
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: false }))
  await Promise.resolve()
  expect(assign.mock.calls).toEqual([['https://creem.io/pay']])
  expect(seen.mock.calls).toEqual([])
  document.dispatchEvent(new Event('visibilitychange'))
  await left
  expect(seen).toHaveBeenCalledOnce()
})

it('ends its wait if the page was never left, but not while the payer is elsewhere', async () => {
  vi.useFakeTimers()
  vi.spyOn(window.location, 'assign').mockReturnValue()
  const ended: string[] = []
  void leaveFor('https://creem.io/silent').then(() => ended.push('never left'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toEqual(['never left'])

  showPage('hidden')
  void leaveFor('https://creem.io/beside-the-app').then(() => ended.push('back'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toEqual(['never left'])
  showPage('visible')
  await vi.advanceTimersByTimeAsync(0)
  expect(ended).toEqual(['never left', 'back'])
  vi.useRealTimers()
})
