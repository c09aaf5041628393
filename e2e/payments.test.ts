import { decideRequest } from '../local-service/world/billing/payments'
import { expect, personOf, test } from './fixtures'

test('a card is refused, then the bank confirms it, and the plan and its receipt are there', async ({
  page,
  openAs,
}) => {
  await openAs('New user', '/account/plan-upgrade')
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'Card / UPI — ₹ INR' }).click()
  const dialog = page.getByRole('dialog', { name: 'Pay with card' })
  const pay = dialog.getByRole('button', { name: 'Pay', exact: true })
  await expect(dialog).toContainText('Pro · 1 Month — ₹2,499.00')
  await expect(pay).toBeDisabled()
  await dialog.getByLabel('Card number').fill('4000 0000 0000 0002')
  await dialog.getByLabel('Expiry (MM/YY)').fill('12/28')
  await dialog.getByLabel('CVC').fill('123')
  await dialog.getByLabel('Name on card').fill('Nikhil Rao')
  await pay.click()
  await expect(page.getByText('Your card was declined.')).toBeVisible()

  await dialog.getByLabel('Card number').fill('4000 0000 0000 3155')
  await pay.click()
  await page.getByRole('link', { name: 'Confirm the payment' }).click()
  await page.getByRole('link', { name: 'Receipts' }).click()
  await expect(page.getByRole('main').getByRole('listitem')).toContainText(['Pro'])
  await expect(page.getByRole('main').getByRole('listitem')).toContainText(['₹2,499'])
})

test('a UPI payment is claimed from its return link, waits for staff, and then counts', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('New user', '/account/plan-upgrade')
  await page.locator('#plan-2').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'UPI — GPay' }).click()
  const dialog = page.getByRole('dialog', { name: 'Pay via UPI' })
  await expect(dialog.getByRole('img', { name: 'QR code' })).toBeVisible()
  const reference = service.world.billing.payments.at(-1)?.reference

  await page.goto(`/account/plan-upgrade?upi_return=${reference}`)
  await expect(dialog.getByLabel('UTR / transaction reference')).toBeFocused()
  await expect(page).toHaveURL(/plan-upgrade$/)
  await page.keyboard.type('412345678901')
  await dialog.getByRole('button', { name: 'Submit for verification' }).click()
  await expect(page.getByText('UPI payment under verification — Starter')).toBeVisible()

  await page.goto(`/account/plan-upgrade?upi_return=${reference}`)
  await expect(dialog).toContainText('already under verification')
  await dialog.getByRole('button', { name: 'Close' }).click()

  const { world } = service
  const claim = world.billing.requests.find(({ paymentReference }) => paymentReference === '412345678901')
  if (!claim) throw new Error('No claim has arrived')
  decideRequest(world, claim, { status: 'approved', by: personOf(service, 'Administrator'), note: null })
  await page.getByRole('button', { name: 'Refresh plans and balances' }).click()
  await expect(page.getByRole('link', { name: 'Plan & Upgrade' })).toContainText('Starter')
})
