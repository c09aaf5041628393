import { createBrokerAccount } from '../local-service/world/brokerAccounts'
import { cancelPlan, grantPlan } from '../local-service/world/billing/subscriptions'
import { withdraw } from '../local-service/world/investments/life'
import { openConversation } from '../local-service/world/support'
import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'
import { visit } from './moves'

test('a broker connection keeps what a phone has saved of it while its form was open', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const held = createBrokerAccount({ id: 5, userId: 11, name: 'Second', broker: 'zerodha', key: 'old-key-22' })
  held.secret = 'old-secret'
  service.world.brokerAccounts.push(held)
  await openAs('Trader', '/account/demate-accounts')
  await page.getByRole('button', { name: 'Edit Second' }).click()
  const dialog = page.getByRole('dialog', { name: 'Manage Broker Account' })
  await expect(dialog.getByLabel('API Key')).toHaveValue('old-key-22')

  held.name = 'From the phone'
  held.broker = 'upstox'
  held.key = 'phone-key-1'
  held.secret = 'phone-secret'
  const connect = dialog.getByRole('button', { name: 'Connect Zerodha' })
  await connect.click()
  await expect(dialog.getByText('was changed elsewhere meanwhile')).toBeVisible()
  await expect(dialog.getByText('This replaces the current Upstox connection')).toBeVisible()
  expect(held.broker).toBe('upstox')

  held.broker = 'zerodha'
  held.key = 'phone-key-2'
  await page.reload()
  await page.getByRole('button', { name: 'Edit From the phone' }).click()
  held.name = 'Renamed again'
  held.key = 'phone-key-3'
  await connect.click()
  await page.getByRole('link', { name: 'Allow' }).click()
  await expect(page).toHaveURL('/dashboard')
  expect(held.name).toBe('Renamed again')
  expect(held.key).toBe('phone-key-3')
  expect(held.secret).toBe('phone-secret')
  problems.length = 0
})

test('what was withdrawn or sold out elsewhere is shown as such after a refusal', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { world } = service
  const { id } = personOf(service, 'Trader')
  await openAs('Trader', '/my-investments/payouts')
  const buttons = page.getByRole('button', { name: 'Withdraw' })
  await expect(buttons).not.toHaveCount(0)
  for (const payout of world.investments.payouts)
    if (payout.userId === id && payout.withdrawnAt === null) withdraw(world, payout)
  await buttons.first().click()
  await expect(page.getByText('This payout was withdrawn already.')).toBeVisible()
  await expect(buttons).toHaveCount(0)

  await visit(page, '/investment-plans')
  await page.getByRole('link', { name: 'Bank Swing Pool' }).click()
  await page.getByRole('button', { name: 'Proceed to Checkout' }).click()
  const plan = world.investments.plans.find(({ name }) => name === 'Bank Swing Pool')
  if (plan) plan.totalSeats = 0
  await page.getByRole('button', { name: 'Confirm & Pay' }).click()
  await expect(page.getByText('Only 0 seats are left.')).toBeVisible()
  await expect(page.getByRole('main').getByText('0 avail')).toBeAttached()
  problems.length = 0
})

test('while all trades are being closed none is closed by itself, and the list then shows it', async ({
  page,
  openAs,
}) => {
  const answer = await holdAnswersTo(page, 'closeAllOpenTrades')
  await openAs('Trader', '/profile?tab=account')
  await page.getByRole('button', { name: 'Close All Open Trades' }).click()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await visit(page, '/trades/open')
  const rows = page.locator('[data-trade]')
  await rows.first().getByRole('button', { name: /close/i }).click()
  await expect(page.getByText('This trade is being closed already.')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  answer()
  await expect(page.getByText(/open trades closed/)).toBeVisible()
  await expect(rows).toHaveCount(0)
})

test('a plan that was cancelled on a phone is shown as it is, and the reason outlives the session', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { world } = service
  const person = personOf(service, 'Trader')
  const plan = world.plans.find(({ name }) => name === 'Pro')
  if (!plan) throw new Error('There is no such plan')
  grantPlan(world, person, plan)
  await openAs('Trader', '/account/plan-upgrade')
  const open = page.getByRole('button', { name: 'Cancel subscription' })
  const dialog = page.getByRole('dialog', { name: 'Cancel subscription' })
  const reason = dialog.getByLabel('Please share your reason')
  await open.click()
  await dialog.getByRole('button', { name: 'Other…' }).click()
  await reason.fill('I move to another town')

  service.sessions.revokeAll(person.id)
  await page.reload()
  await page.getByLabel('Email').fill('trader@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('trader-demo')
  await page.keyboard.press('Enter')
  await open.click()
  await expect(reason).toHaveValue('I move to another town')

  cancelPlan(world, person)
  await dialog.getByRole('button', { name: 'Confirm cancel' }).click()
  await expect(page.getByText('You have no subscription to cancel.')).toBeVisible()
  await expect(dialog).toBeHidden()
  await expect(open).toHaveCount(0)
  problems.length = 0
})

test('no second conversation is begun beside one from a phone', async ({ page, openAs, service, problems }) => {
  const { id } = personOf(service, 'New user')
  await openAs('New user', '/support')
  const start = page.getByRole('button', { name: 'New conversation' })
  await expect(start).toBeEnabled()
  openConversation(service.world, id, 'From the phone')
  await start.click()
  await expect(page.getByText('You already have an active conversation')).toBeVisible()
  await expect(start).toBeDisabled()
  await expect(page.getByRole('listitem').filter({ hasText: 'From the phone' })).toBeVisible()
  expect(service.world.conversations.filter(({ userId }) => userId === id)).toHaveLength(1)
  problems.length = 0
})
