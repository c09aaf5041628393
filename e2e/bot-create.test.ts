import type { Page } from '@playwright/test'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, test } from './fixtures'

const stepOf = (page: Page, title: string) => page.getByRole('tab', { name: title, selected: true })

async function goOn(page: Page, title: string): Promise<void> {
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(stepOf(page, title)).toBeVisible()
}

test('a bot is created in three steps and stands in the list', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots/create')
  const next = page.getByRole('button', { name: 'Continue' })
  await expect(page.getByText('Enter a bot name to continue.')).toBeVisible()
  await expect(next).toBeDisabled()
  await page.getByLabel('Bot name').fill('Calm Morning 1')
  await page.getByRole('button', { name: 'Nifty 50', exact: false, pressed: true }).click()
  await next.click()

  const capital = page.getByLabel('Capital per trade')
  await capital.fill('40000')
  await expect(page.getByText('Cannot exceed total capital', { exact: true })).toBeVisible()
  await expect(next).toBeDisabled()
  await capital.fill('10000')
  await expect(page.getByText('+₹1,800')).toBeVisible()
  await goOn(page, 'Safety & Launch')

  await page.getByRole('switch', { name: 'Bot will start paused' }).click()
  await page.getByRole('button', { name: 'Create Bot' }).click()
  await expect(page.getByText('Bot created successfully')).toBeVisible()
  const bot = service.world.bots.find(({ name }) => name === 'Calm Morning 1')
  expect(bot).toMatchObject({ userId: 11, botTypeKey: 'bank_nifty', maxBudgetPerScript: 10_000, status: true })
  await expect(page).toHaveURL(`/bots/${bot?.id}`)

  await page.goto('/bots')
  await page.getByRole('main').getByRole('listitem').last().scrollIntoViewIfNeeded()
  await expect(page.getByText('Calm Morning 1')).toBeVisible()
})

test('a user who leaves while a bot is being created is told so, and finds the form again after a refusal', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/bots/create')
  await page.getByLabel('Bot name').fill('Calm Morning 1')
  await goOn(page, 'Budget & Risk')
  await goOn(page, 'Safety & Launch')
  const release = await holdAnswersTo(page, 'saveBot')
  await page.getByRole('button', { name: 'Create Bot' }).click()
  await expect(page.getByRole('button', { name: 'Creating…' })).toBeVisible()
  await page.getByRole('button', { name: 'Cancel and go back' }).click()
  await expect(page.getByText('The bot is still being created')).toBeVisible()
  await expect(page).toHaveURL('/bots')

  service.behave({ fail: { saveBot: { status: 422, body: { message: 'Not at night' } } } })
  release()
  await expect(page.getByText('Not at night')).toBeVisible()
  await page.goBack()
  await expect(page.getByLabel('Bot name')).toHaveValue('Calm Morning 1')
  problems.length = 0
})

test('a double click goes one step on or back, and creates no bot unseen', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots/create')
  const { length } = service.world.bots
  await page.getByLabel('Bot name').fill('Calm Morning 1')
  for (const title of ['Budget & Risk', 'Safety & Launch']) {
    await page.getByRole('button', { name: 'Continue' }).dblclick({ delay: 20 })
    await expect(stepOf(page, title)).toBeVisible()
    // A click on another place, so that the next click isn't the second half of a double click.
    await page.getByRole('heading', { level: 1 }).click()
  }
  await expect(page.getByRole('button', { name: 'Create Bot' })).toBeEnabled()
  await page.getByRole('button', { name: 'Back', exact: true }).dblclick({ delay: 20 })
  await expect(stepOf(page, 'Budget & Risk')).toBeVisible()
  expect(service.world.bots).toHaveLength(length)
})

test('after a lost answer no second bot is created without a question, not even after a reload', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/bots/create')
  const created = await loseAnswersTo(page, 'saveBot')
  await page.getByLabel('Bot name').fill('Calm Morning 1')
  const create = async () => {
    await goOn(page, 'Budget & Risk')
    await goOn(page, 'Safety & Launch')
    await page.getByRole('button', { name: 'Create Bot' }).click()
  }
  await create()
  await expect(page.getByText('may have been done all the same').first()).toBeVisible()
  await page.reload()
  await expect(page.getByText('The service never answered when you sent it')).toBeVisible()
  await create()
  await page.getByRole('dialog', { name: 'Create another bot?' }).getByRole('button', { name: 'Cancel' }).click()
  expect(created.sent).toBe(1)
  expect(service.world.bots.filter(({ name }) => name === 'Calm Morning 1')).toHaveLength(1)
  problems.length = 0
})

test("the plan's maximum and its bot limit stop a new bot, and lead to other plans", async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Trader', '/bots/create')
  await page.getByLabel('Bot name').fill('Too much')
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByLabel('Total capital').fill('600000')
  await expect(page.getByText('Max 500000 for your plan')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Continue' })).toBeDisabled()
  await expect(page.getByRole('link', { name: 'Upgrade your plan' })).toHaveAttribute('href', '/account/plan-upgrade')

  const person = service.world.person(11)
  if (!person?.plan) throw new Error('The trader has no plan')
  person.plan = { ...person.plan, maxBotLimit: 9 }
  await page.reload()
  await expect(page.getByText('Bot limit reached (9/9).', { exact: true })).toBeVisible()
  await expect(page.locator('[inert]').getByLabel('Bot name')).toBeAttached()
  await page.getByRole('link', { name: 'Upgrade your plan' }).click()
  await expect(page).toHaveURL('/account/plan-upgrade')
})

test('the checklist passes and fails with the service, and leads to a new token', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/bots')
  await page.getByRole('link', { name: 'Live Trading Test' }).click()
  await expect(page.getByRole('heading', { name: 'All Checks Passed' })).toBeVisible()

  const [account] = service.world.brokerAccountsOf(11)
  if (!account) throw new Error('The trader has no account')
  account.sessionUntil = 0
  service.behave({ fail: { checkFunds: { status: 503 } } })
  await page.getByRole('button', { name: 'Re-check Funds' }).click()
  await expect(page.getByText('Failed to fetch funds: Failed to fetch funds')).toBeVisible()
  await page.getByRole('button', { name: 'Check Token' }).click()
  await expect(page.getByText('1 of 3 checks passed')).toBeVisible()
  expect(problems.splice(0).length).toBeGreaterThan(0)

  await page.getByRole('button', { name: 'Re-validate Token' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await page.getByRole('link', { name: 'Allow' }).click()
  await expect(page).toHaveURL(/\/dashboard/)
  expect(account.sessionUntil).toBeGreaterThan(0)
})

test('creates no bot while a safety limit is missing, and tells accounts of one name apart', async ({
  page,
  openAs,
  service,
}) => {
  const { world } = service
  const [account] = world.brokerAccountsOf(11)
  if (!account) throw new Error('The trader has no account')
  world.brokerAccounts.push({ ...account, id: 1999 })
  await openAs('Trader', '/bots/create')
  await page.getByLabel('Bot name').fill('Calm Morning 1')
  await page.getByRole('combobox', { name: 'Trading account' }).click()
  await page.getByRole('option', { name: '(#1999)' }).click()
  await goOn(page, 'Budget & Risk')
  await goOn(page, 'Safety & Launch')

  const limit = page.getByLabel('Pause at loss')
  const create = page.getByRole('button', { name: 'Create Bot' })
  await limit.press('End')
  await limit.press('-')
  await expect(page.getByText('Pause at loss needs a number.')).toBeVisible()
  await expect(create).toBeDisabled()
  await limit.fill('')
  await expect(create).toBeDisabled()
  await limit.fill('2500')
  // A number beyond this field's range only marks it.
  await page.getByLabel('Profit slots').fill('12')
  await expect(create).toBeEnabled()
  await page.getByLabel('Profit slots').fill('3')
  await create.click()
  await expect(page.getByText('Bot created successfully')).toBeVisible()
  const bot = world.bots.find(({ name }) => name === 'Calm Morning 1')
  expect(bot).toMatchObject({ safeModeTargetLoss: 2500, safeModeSlotCount: 3, demate_accounts_model_id: 1999 })
})
