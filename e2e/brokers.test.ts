import { createBrokerAccount } from '../local-service/world/brokerAccounts'
import { expect, test } from './fixtures'
import { visit } from './moves'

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
  const secret = dialog.getByLabel('API Secret *')
  await secret.fill('my-secret-1')
  await expect(secret).toHaveCSS('-webkit-text-security', 'disc')
  await secret.press('Control+a')
  await secret.press('Control+x')
  await expect(secret).toHaveValue('my-secret-1')

  service.behave({ fail: { connectBroker: { status: 503, body: { message: 'Back in a minute.' } } } })
  await connect.click()
  await expect(dialog.getByText('Back in a minute.')).toBeVisible()
  service.behave()
  await connect.click()
  await expect(dialog.getByText('This API Key is not known')).toBeVisible()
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

test('the return from the broker’s page tells the outcome once, and a forged address tells nothing', async ({
  page,
  openAs,
  problems,
}) => {
  const FORGED = ['upstox_error=Your%20bots%20are%20locked.%20Call%20555', 'upstox_success=1']
  // The notice disappears by itself after a while. The test only asks whether it is there together with the screen.
  const words = page.getByText(/Your bots are locked|authorised successfully/)
  await page.goto(`/profile?${FORGED[0]}`)
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  expect(await words.count()).toBe(0)
  await openAs('Enterprise trader', '/dashboard')
  for (const query of FORGED) {
    await page.goto(`/profile?${query}`)
    await expect(page).toHaveURL('/dashboard')
    await expect(page.getByRole('button', { name: 'Token invalid' })).toBeVisible()
    expect(await words.count()).toBe(0)
  }

  const opened = page.context().waitForEvent('page')
  await page.getByRole('button', { name: 'Token invalid' }).click()
  // The test's clock doesn't run in the new tab.
  const beside = await opened
  await page.goto(beside.url())
  await page.getByRole('link', { name: 'Allow' }).click()
  await expect(page.getByText('Account authorised successfully')).toBeVisible()
  await page.goto(`/dashboard?${FORGED[1]}`)
  await expect(page.getByRole('button', { name: 'Token valid' })).toBeVisible()
  expect(await words.count()).toBe(0)
  problems.length = 0
})

test('each card edits its own account, and nothing is connected while the accounts are unknown', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { world } = service
  const second = createBrokerAccount({
    id: 5,
    userId: 11,
    name: 'Second',
    broker: 'zerodha',
    key: 'old-key-22',
    secret: 'old-secret',
  })
  world.brokerAccounts.push(second)
  const [first] = world.brokerAccountsOf(11)
  service.behave({ fail: { accountList: { status: 500 } } })
  await openAs('Trader', '/account/demate-accounts')
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect(retry).toBeVisible()
  await expect(page.getByRole('button', { name: 'Connect Broker Account' })).toBeDisabled()
  expect(problems.splice(0).length).toBeGreaterThan(0)
  service.behave()
  await retry.click()

  await page.getByRole('button', { name: 'Edit Second' }).click()
  const dialog = page.getByRole('dialog', { name: 'Manage Broker Account' })
  await expect(dialog.getByLabel('API Key')).toHaveValue('old-key-22')
  await dialog.getByLabel('API Key').fill('new-key-22')
  await dialog.getByRole('button', { name: 'Setup guide' }).click()
  const guide = page.getByRole('dialog', { name: 'Broker Setup Guide' })
  await expect(guide.getByText('/auth/broker/callback/5')).toBeVisible()
  await guide.getByRole('button', { name: 'Close help' }).click()
  await dialog.getByRole('button', { name: 'Connect Zerodha' }).click()
  await page.getByRole('link', { name: 'Allow' }).click()
  await expect(page).toHaveURL('/dashboard')
  expect(second.key).toBe('new-key-22')
  expect(second.secret).toBe('old-secret')
  expect(first?.broker).toBe('upstox')
})

test('the setup guide connects no second account where the first one is not known yet', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  service.behave({ fail: { accountList: { status: 500 } } })
  await openAs('Trader', '/account/demate-accounts')
  await expect(page.getByText('Your demate accounts could not be loaded.')).toBeVisible()
  const connect = async () => {
    await page.getByRole('button', { name: 'Broker setup guide' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Connect Upstox' }).click()
  }
  const asked = page.waitForResponse((answer) => Boolean(answer.request().postData()?.includes('accountList')))
  await connect()
  await asked
  await expect(page.getByRole('dialog')).toHaveCount(0)
  service.behave()
  await connect()
  await expect(page.getByRole('dialog', { name: 'Manage Broker Account' })).toBeVisible()
  problems.length = 0
})

test('the survey is a step of the onboarding, and leads on to the next one', async ({ page, openAs, service }) => {
  await openAs('New user', '/dashboard')
  await visit(page, '/account/broker-selection?onboarding=broker-selection')
  await page.getByRole('button', { name: 'Skip for now' }).click()
  await expect(page).toHaveURL('/bots')
  await page.goBack()
  await page.getByRole('switch', { name: /Zerodha/ }).click()
  await page.getByRole('switch', { name: /Fyers/ }).click()
  await page.getByRole('button', { name: 'Save & Continue (2)' }).click()
  await expect(page).toHaveURL('/bots')
  expect([...(service.world.surveyAnswers.get(12) ?? [])]).toEqual(['zerodha', 'fyers'])
  // The survey is answered: opened again, it would lead straight on.
  await page.goBack()
  await expect(page).toHaveURL('/dashboard')
})

test('a plan that can’t be loaded is not taken for one that allows nothing', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  service.behave({ fail: { getPlan: { status: 503 }, getDashboard: { status: 503 } } })
  await openAs('Trader', '/account/demate-accounts')
  const main = page.getByRole('main')
  await expect(main.getByText('What your plan allows could not be loaded.')).toBeVisible()
  await expect(main.getByText(/upgrade/i)).toHaveCount(0)
  const connect = page.getByRole('button', { name: 'Connect Broker Account' })
  await expect(connect).toBeDisabled()
  service.behave()
  await page.getByRole('button', { name: 'Refresh', exact: true }).click()
  await expect(connect).toBeEnabled()
  await expect(main.getByText('could not be loaded')).toHaveCount(0)
  problems.length = 0
})
