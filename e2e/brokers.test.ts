import { expect, test } from './fixtures'

test('a new trader connects a first broker account, with every failure on the way', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('New trader', '/account/demate-accounts')
  await page.getByRole('button', { name: 'Connect Broker Account' }).first().click()
  const dialog = page.getByRole('dialog', { name: /Broker Account/ })
  const connect = dialog.getByRole('button', { name: 'Connect Upstox' })
  await connect.click()
  await expect(dialog.getByText('Enter API Key, API Secret.')).toBeVisible()
  const key = dialog.getByLabel('API Key *')
  await expect(key).toBeFocused()
  await key.fill('short')
  await dialog.getByLabel('API Secret *').fill('my-secret-1')

  service.behave({ fail: { connectBroker: { status: 503, body: { message: 'Back in a minute.' } } } })
  await connect.click()
  await expect(dialog.getByRole('alert')).toContainText('Back in a minute.')
  service.behave()
  await connect.click()
  await expect(dialog.getByRole('alert')).toContainText('This API Key is not known')
  expect(problems.splice(0).length).toBeGreaterThan(0)

  await key.fill('my-api-key-1')
  await connect.click()
  const next = dialog.getByRole('button', { name: 'Continue to Upstox' })
  await expect(next).toBeVisible()
  const [account] = service.world.brokerAccountsOf(14)
  await expect(dialog.getByText(`/auth/broker/callback/${account?.id}`)).toBeVisible()
  await expect(dialog.getByText('Primary IP', { exact: true })).toBeVisible()
  await next.click()
  await page.getByRole('link', { name: 'Allow' }).click()
  await expect(page).toHaveURL('/dashboard')
  await expect(page.getByText('Account authorised successfully')).toBeVisible()
  expect(service.world.brokerAccountsOf(14)).toHaveLength(1)
})

test('an expired session is renewed at the broker, or the refusal is told', async ({ page, openAs }) => {
  await openAs('Enterprise trader', '/account/demate-accounts')
  for (const [answer, notice] of [
    ['Refuse', 'Authorisation failed: The broker refused the access.'],
    ['Allow', 'Account authorised successfully'],
  ] as const) {
    await page.getByRole('button', { name: 'Authorize' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    await page.getByRole('link', { name: answer }).click()
    await expect(page).toHaveURL('/dashboard')
    await expect(page.getByText(notice)).toBeVisible()
    await page.goto('/account/demate-accounts')
  }
  await expect(page.getByText('Connected', { exact: true })).toBeVisible()
})

test('the survey is a step of the onboarding, and leads on to the next one', async ({ page, openAs, service }) => {
  await openAs('New user', '/account/broker-selection?onboarding=broker-selection')
  await page.getByRole('switch', { name: /Zerodha/ }).click()
  await page.getByRole('switch', { name: /Fyers/ }).click()
  await page.getByRole('button', { name: 'Save & Continue (2)' }).click()
  await expect(page).toHaveURL('/bots/create?onboarding=activate-first-bot')
  expect([...(service.world.surveyAnswers.get(12) ?? [])]).toEqual(['zerodha', 'fyers'])
})
