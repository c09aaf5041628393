import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'
import { visit } from './moves'

test('a link to a plan shows what paying for it clears, in a laptop’s window too', async ({ page, openAs }) => {
  await page.setViewportSize({ width: 1280, height: 650 })
  await openAs('New user', '/account/plan-upgrade?plan=4')
  const plan = page.locator('#plan-4')
  await expect(plan.getByRole('button', { name: 'Upgrade Now' })).toBeInViewport()
  await expect(plan.getByText('Paying clears your paper bots, trades and reports.')).toBeInViewport()
})

test('a trader buys a longer term, sees the plan everywhere at once, and cancels', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('New user', '/account/plan-upgrade?plan=3&term=31')
  const card = page.getByRole('article').filter({ has: page.getByRole('heading', { name: 'Pro' }) })
  await expect(card.getByText('Billed ₹6,747')).toBeVisible()
  await expect(page).toHaveURL('/account/plan-upgrade')
  await card.getByRole('button', { name: 'Upgrade Now' }).click()
  const choice = page.getByRole('dialog', { name: 'Choose payment method' })
  await expect(choice.getByText('Pro — ₹6,747 for 3 Months.')).toBeVisible()
  await choice.getByRole('button', { name: 'instant verification' }).click()

  // When the payer comes back, the service can't be reached at first.
  service.behave({ fail: { syncZelvoPlanPayment: { status: 503 } } })
  await page.getByRole('link', { name: 'Pay', exact: true }).click()
  const verifying = page.getByRole('dialog', { name: 'Verifying UPI payment' })
  await expect(verifying.getByText('We will keep trying.')).toBeVisible()
  service.behave()
  expect(problems.splice(0).length).toBeGreaterThan(0)
  await verifying.getByRole('button', { name: 'Check again' }).click()
  await expect(page.getByText('Payment verified. Your plan is active.')).toBeVisible()
  const plans = page.getByRole('link', { name: 'Plan & Upgrade' })
  await expect(plans).toContainText('Pro')
  await expect(page.getByText(/3 Months · expires/)).toBeVisible()

  await page.getByRole('button', { name: 'Cancel subscription' }).click()
  const dialog = page.getByRole('dialog', { name: 'Cancel subscription' })
  await dialog.getByRole('button', { name: 'Other…' }).click()
  await dialog.getByLabel('Please share your reason').fill(' four ')
  await expect(dialog.getByRole('button', { name: 'Confirm cancel' })).toBeDisabled()
  await dialog.getByRole('button', { name: 'Trying another platform' }).click()
  await dialog.getByRole('button', { name: 'Confirm cancel' }).click()
  await expect(dialog).toBeHidden()
  await expect(plans).toContainText('Free')
})

test('a cancellation that is answered on another screen shows in the menu', async ({ page, openAs }) => {
  await openAs('Trader', '/account/plan-upgrade')
  const plans = page.getByRole('link', { name: 'Plan & Upgrade' })
  await expect(plans).toContainText('Pro')
  const release = await holdAnswersTo(page, 'cancelPaidPlanSubscription')
  const sent = page.waitForRequest((request) => Boolean(request.postData()?.includes('cancelPaidPlanSubscription')))
  await page.getByRole('button', { name: 'Cancel subscription' }).click()
  const dialog = page.getByRole('dialog', { name: 'Cancel subscription' })
  await dialog.getByRole('button', { name: 'Trying another platform' }).click()
  await dialog.getByRole('button', { name: 'Confirm cancel' }).click()
  await sent
  await visit(page, '/account/invoices')
  await expect(page.getByRole('heading', { name: 'Payment Receipts' })).toBeVisible()
  release()
  await expect(page.getByText('Your subscription is cancelled.')).toBeVisible()
  await expect(plans).toContainText('Free')
})
