import type { Page } from '@playwright/test'
import { claimPayment } from '../local-service/world/billing/claims'
import { decideRequest, openPayment, settlePayment } from '../local-service/world/billing/payments'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, hearsNotifications, personOf, test } from './fixtures'

const payDialog = (page: Page) => page.getByRole('dialog', { name: 'Pay with card' })

async function openCardDialog(page: Page): Promise<void> {
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'Card / UPI — ₹ INR' }).click()
}

async function payWith(page: Page, number: string): Promise<void> {
  await payDialog(page).getByLabel('Card number').fill(number)
  await payDialog(page).getByLabel('Expiry (MM/YY)').pressSequentially('1228')
  await payDialog(page).getByLabel('CVC').fill('123')
  await payDialog(page).getByLabel('Name on card').fill('Nikhil Rao')
  await payDialog(page).getByRole('button', { name: 'Pay', exact: true }).click()
}

test('a card is refused, then the bank confirms it, and the plan and its receipt are there', async ({
  page,
  openAs,
}) => {
  await openAs('New user', '/account/plan-upgrade')
  await openCardDialog(page)
  const dialog = payDialog(page)
  await expect(dialog).toContainText('Pro · 1 Month — ₹2,499.00')
  await expect(dialog).toContainText('Still missing: card number, expiry (MM/YY), CVC, name on card.')
  await expect(dialog.getByRole('button', { name: 'Pay', exact: true })).toBeDisabled()
  await payWith(page, '4000 0000 0000 0002')
  await expect(page.getByText('Your card was declined.')).toBeVisible()

  await dialog.getByLabel('Card number').fill('4000 0000 0000 3155')
  await dialog.getByRole('button', { name: 'Pay', exact: true }).click()
  await page.getByRole('link', { name: 'Confirm the payment' }).click()
  await expect(page.getByText('Payment verified. Your plan is active.')).toBeVisible()
  await page.getByRole('link', { name: 'Receipts' }).click()
  await expect(page.getByRole('main').getByRole('listitem')).toContainText(['Pro'])
  await expect(page.getByRole('main').getByRole('listitem')).toContainText(['₹2,499'])
})

for (const [how, number, result] of [
  ['the bank takes its time', '4000 0000 0000 0077', 'Payment verified. Your plan is active.'],
  ['the answer gets lost', '4242 4242 4242 4242', 'Payment verified. Your plan is active.'],
  ['the payer declines at the bank', '4000 0000 0000 3155', 'Your card payment failed. Please try again.'],
] as const) {
  test(`a charge shows until it is decided, also after a reload, when ${how}`, async ({
    page,
    openAs,
    service,
    problems,
  }) => {
    await openAs('New user', '/account/plan-upgrade')
    if (number.startsWith('4242')) await loseAnswersTo(page, 'processTagadapayPlanPayment')
    // The receipts can't be loaded, so that the client doesn't learn of the payment before the test allows it.
    service.behave({ fail: { listInvoices: { status: 503 } } })
    await openCardDialog(page)
    await payWith(page, number)
    if (number.endsWith('3155')) await page.getByRole('link', { name: 'Decline it' }).click()
    const notice = page.getByRole('heading', { name: 'Payment under way — Pro · 1 Month — ₹2,499.00' })
    await expect(notice).toBeVisible()
    await page.reload()
    await expect(notice).toBeVisible()

    const payment = service.world.billing.payments.at(-1)
    if (payment?.status === 'pending') {
      await openCardDialog(page)
      const question = page.getByRole('dialog', { name: 'Pay once more?' })
      await expect(question).toContainText('₹2,499.00 is still being confirmed.')
      await question.getByRole('button', { name: 'Cancel' }).click()
      settlePayment(service.world, payment)
    }
    service.behave()
    await expect(page.getByText(result)).toBeVisible()
    await expect(notice).toBeHidden()
    problems.length = 0
  })
}

test('whoever has paid on the provider’s page is asked before paying again, until the plan is there', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('New user', '/account/plan-upgrade')
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'Card — $ USD' }).click()
  await page.getByRole('link', { name: 'Pay through a bank that never confirms' }).click()
  const notice = page.getByRole('heading', { name: 'Have you paid for Pro · 1 Month?' })
  await expect(notice).toBeVisible()
  // The way back may lead to another tab, which has a session storage of its own.
  await page.evaluate(() => sessionStorage.clear())
  await page.reload()
  await expect(notice).toBeVisible()
  await openCardDialog(page)
  const question = page.getByRole('dialog', { name: 'Have you paid already?' })
  await question.getByRole('button', { name: 'Cancel' }).click()
  expect(service.world.billing.payments.filter(({ status }) => status === 'open')).toEqual([])

  const payment = service.world.billing.payments.at(-1)
  if (payment) settlePayment(service.world, payment)
  await page.getByRole('button', { name: 'Check again' }).click()
  await expect(page.getByRole('link', { name: 'Plan & Upgrade' })).toContainText('Pro')
  await expect(notice).toBeHidden()
})

test('a plan that is paid for in one tab is not charged again in another', async ({ page, openAs, service }) => {
  await openAs('New user', '/account/plan-upgrade')
  const other = await page.context().newPage()
  await other.goto('/account/plan-upgrade')
  // In the other tab, the provider's script loads only once the plan is paid for in this one.
  let load = () => {}
  const loading = new Promise<void>((resolve) => (load = resolve))
  await other.route('**/tokeniser.js', (route) => loading.then(() => route.fallback()))
  await openCardDialog(other)
  await openCardDialog(page)
  await payWith(other, '4242 4242 4242 4242')
  await payWith(page, '4242 4242 4242 4242')
  await expect(page.getByText('Payment successful.')).toBeVisible()
  await expect(other.getByRole('link', { name: 'Plan & Upgrade' })).toContainText('Pro')
  load()
  const warning = other.getByText('Your plan has changed meanwhile: you are on Pro now. No new payment was started')
  await expect(warning).toBeVisible()
  const { id } = personOf(service, 'New user')
  expect(
    service.world.billing.payments.filter(({ userId, status }) => userId === id && status === 'paid'),
  ).toHaveLength(1)
})

test('whoever signs in beside a charge gets the page without a question, and the payer learns of it later', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('New user', '/account/plan-upgrade')
  await page.route('**/api/**', async (route) => {
    if (!route.request().postData()?.includes('processTagadapayPlanPayment')) return route.fallback()
    // The answer stays out.
    await route.fetch()
  })
  const payer = personOf(service, 'New user')
  const charges = () => service.world.billing.payments.filter(({ userId }) => userId === payer.id).length
  const before = charges()
  await openCardDialog(page)
  await payWith(page, '4242 4242 4242 4242')
  await expect.poll(charges).toBe(before + 1)

  // A browser that asked would keep the page.
  page.on('dialog', (question) => question.dismiss())
  const beside = await page.context().newPage()
  for (const person of [personOf(service, 'Trader'), payer]) {
    await beside.goto(`/login?telegram_token=${service.sessions.issueCode('telegram', person)}`)
    await beside.getByRole('button', { name: 'Switch account' }).click()
    await expect(page.getByRole('button', { name: 'User details' })).toContainText(person.name)
  }
  await expect(page.getByText('Payment verified. Your plan is active.')).toBeVisible()
  problems.length = 0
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

test('a phone that loads the page anew while its owner pays by UPI leads back to the payment', async ({
  page,
  openAs,
}) => {
  await openAs('New user', '/account/plan-upgrade')
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'UPI — GPay' }).click()
  const reference = page.getByRole('dialog', { name: 'Pay via UPI' }).getByLabel('UTR / transaction reference')
  await reference.fill('4123')
  await page.reload()
  const wayBack = page.getByRole('button', { name: 'Submit the reference' })
  await openCardDialog(page)
  const question = page.getByRole('dialog', { name: 'Have you paid already?' })
  await expect(question).toContainText('Pro · 1 Month — ₹2,499.00 by UPI')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await wayBack.click()
  await expect(reference).toHaveValue('4123')
  await reference.fill('412345678901')
  await reference.press('Enter')
  await expect(page.getByText('UPI payment under verification — Pro')).toBeVisible()
  await expect(wayBack).toHaveCount(0)
})

test('a user who has only wished for a plan pays for it without a question, and claims that payment', async ({
  page,
  openAs,
  service,
}) => {
  const { world } = service
  const wish = world.billing.requests.find(({ payment, status }) => payment === null && status === 'pending')
  if (!wish) throw new Error('Nobody has wished for a plan')
  wish.userId = personOf(service, 'New user').id
  await openAs('New user', '/account/plan-upgrade')
  await expect(page.getByText('Plan upgrade request pending — Starter')).toBeVisible()
  await openCardDialog(page)
  await payDialog(page).getByRole('button', { name: 'Cancel' }).click()

  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'UPI — GPay' }).click()
  await expect(page.getByRole('dialog', { name: 'Pay via UPI' })).toBeVisible()
  await page.reload()
  await page.getByRole('button', { name: 'Submit the reference' }).click()
  await page.getByLabel('UTR / transaction reference').fill('412345678901')
  await page.keyboard.press('Enter')
  await expect(page.getByText('UPI payment under verification — Pro')).toBeVisible()
})

for (const [path, before, after] of [
  ['/account/demate-accounts', 'Upgrade to a Paid Plan', 'Live Trading Unlocks Soon'],
  ['/account/plan-upgrade', 'UPI payment under verification — Pro', 'Pro | Live + Paper trading'],
] as const) {
  test(`a claim that is approved shows at once on ${path}`, async ({ page, openAs, service }) => {
    const { world } = service
    const person = personOf(service, 'New user')
    const plan = world.plans.find(({ name }) => name === 'Pro')
    if (!plan) throw new Error('There is no such plan')
    const payment = openPayment(world, person, { plan, provider: 'upi' })
    const claim = claimPayment(world, person, { payment, paymentReference: '412345678901', userNote: null })
    const hears = hearsNotifications(page, person.id)
    await openAs('New user', path)
    await hears
    await expect(page.getByText(before)).toBeVisible()
    decideRequest(world, claim, { status: 'approved', by: personOf(service, 'Administrator'), note: null })
    await expect(page.getByRole('link', { name: 'Plan & Upgrade' })).toContainText('Pro')
    await expect(page.getByRole('main')).toContainText(after)
    await expect(page.getByText(before)).toBeHidden()
  })
}

test('refreshing the brokers’ screen shows a plan that was paid for meanwhile', async ({ page, openAs, service }) => {
  const { world } = service
  const person = personOf(service, 'New user')
  await openAs('New user', '/account/demate-accounts')
  const invitation = page.getByText('Upgrade to a Paid Plan')
  await expect(invitation).toBeVisible()
  const plan = world.plans.find(({ name }) => name === 'Pro')
  if (plan) settlePayment(world, openPayment(world, person, { plan, provider: 'creem' }))
  await page.getByRole('button', { name: 'Refresh', exact: true }).click()
  await expect(invitation).toBeHidden()
  await expect(page.getByRole('link', { name: 'Plan & Upgrade' })).toContainText('Pro')
})

test('a charge that has succeeded is not made again while the plans don’t show it yet', async ({
  page,
  openAs,
  service,
}) => {
  let isLate = true
  await openAs('New user', '/account/plan-upgrade')
  await openCardDialog(page)
  const { plan: free } = personOf(service, 'New user')
  await page.route('**/api/v1/users', async (route) => {
    if (!isLate || !route.request().postData()?.includes('"getAvailablePlans"')) return route.fallback()
    const response = await route.fetch()
    const { data } = (await response.json()) as { data: object }
    return route.fulfill({ json: { data: { ...data, currentPlan: free, subscription: null } } })
  })
  await payWith(page, '4242 4242 4242 4242')
  await expect(page.getByText('Payment successful.')).toBeVisible()
  const notice = page.getByRole('heading', { name: 'Payment under way — Pro · 1 Month — ₹2,499.00' })
  await expect(notice).toBeVisible()
  await page.reload()
  await openCardDialog(page)
  const question = page.getByRole('dialog', { name: 'Pay once more?' })
  await expect(question).toContainText('You have paid for Pro · 1 Month — ₹2,499.00')
  await question.getByRole('button', { name: 'Cancel' }).click()
  isLate = false
  await page.getByRole('button', { name: 'Refresh plans and balances' }).click()
  await expect(notice).toBeHidden()
  await expect(page.getByRole('main')).toContainText('Pro | Live + Paper trading')
})

test('a user who has left the bank’s page without paying can take the payment away', async ({ page, openAs }) => {
  await openAs('New user', '/account/plan-upgrade')
  await openCardDialog(page)
  await payWith(page, '4000 0000 0000 3155')
  await expect(page.getByRole('link', { name: 'Confirm the payment' })).toBeVisible()
  await page.goBack()
  const notice = page.getByRole('heading', { name: 'Payment under way' })
  await page.getByRole('button', { name: 'I have not paid' }).click()
  const question = page.getByRole('dialog', { name: 'Look at your bank account first' })
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(notice).toBeVisible()
  await page.getByRole('button', { name: 'I have not paid' }).click()
  await question.getByRole('button', { name: 'There is no charge' }).click()
  await expect(notice).toBeHidden()
  await openCardDialog(page)
  await expect(payDialog(page)).toBeVisible()
})

test('a checkout that is starting goes on when the plans are refreshed meanwhile', async ({ page, openAs }) => {
  await openAs('New user', '/account/plan-upgrade')
  await expect(page.locator('#plan-3')).toBeVisible()
  const release = await holdAnswersTo(page, 'getAvailablePlans')
  await openCardDialog(page)
  await page.getByRole('button', { name: 'Refresh', exact: true }).click()
  release()
  await expect(payDialog(page)).toBeVisible()
})

test('a forged link neither names a payment nor makes one forgotten', async ({ page, openAs }) => {
  await openAs('New user', '/account/plan-upgrade')
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'instant verification' }).click()
  await expect(page.getByRole('link', { name: 'Cancel' })).toBeVisible()
  await page.goto('/account/plan-upgrade?provider=zelvo&order=Call%200900%201234&checkout=cancelled')
  const verifying = page.getByRole('dialog', { name: 'Verifying UPI payment' })
  await expect(verifying).toContainText('There is no such payment.')
  await expect(verifying).not.toContainText('in a minute')
  await expect(page.getByText('Payment under way')).toHaveCount(0)
  await verifying.getByRole('button', { name: 'Close' }).first().click()
  await expect(page.getByText('0900')).toBeHidden()
  await expect(page.getByRole('heading', { name: 'Have you paid for Pro · 1 Month — ₹2,499.00?' })).toBeVisible()
})
