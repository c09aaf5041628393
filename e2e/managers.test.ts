import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'

test('staff deploy an order manager, give it an account and assign a user to a trader manager', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Administrator', '/admin/order-managers')
  const dialog = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Deploy' }).click()
  await dialog.getByLabel('Instance Name').fill('om-new')
  await dialog.getByRole('button', { name: 'Deploy' }).click()
  const card = page.getByRole('article', { name: 'om-new' })
  await expect(card).toContainText('provisioning')
  await expect(card).toContainText('Unassigned')

  await card.getByRole('button', { name: 'Assign Demate Account' }).click()
  await dialog.getByLabel('Select Demate Account').fill('meera')
  await page.getByRole('option', { name: 'Meera' }).click()
  await dialog.getByRole('button', { name: 'Assign' }).click()
  await expect(card).toContainText('Meera Kulkarni')
  await expect(card.getByRole('button', { name: 'Assign Demate Account' })).toHaveCount(0)
  expect(service.world.orderManagers.at(-1)).toMatchObject({ name: 'om-new', userId: 11 })

  await page.goto('/admin/trader-managers')
  await page.getByRole('article', { name: 'tm-office' }).getByRole('link', { name: 'Allocations (0)' }).click()
  await expect(page.getByText('No allocations yet')).toBeVisible()
  await page.getByRole('tab', { name: 'Users' }).click()
  await page.getByLabel('Search users').fill('meera')
  await page.getByRole('option', { name: 'Meera' }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByRole('region', { name: 'Users' })).toContainText('Meera Kulkarni')
  expect(service.world.traderManagers.at(-1)?.allocations).toMatchObject([{ type: 'user', entityId: 11, priority: 0 }])
})

test('a new trader manager takes a user from far down the list of users', async ({ page, openAs, service }) => {
  const person = service.world.crowd().at(-1)
  const bot = service.world.bots[0]
  if (!person || !bot) throw new Error('There is nobody')
  await openAs('Administrator', '/admin/trader-managers')
  await page.getByRole('button', { name: 'Deploy' }).click()
  const dialog = page.getByRole('dialog', { name: 'Deploy Trader Manager VPS' })
  await dialog.getByLabel('Instance Name').fill('tm-new')
  await dialog.getByLabel('Users').fill(person.email)
  await page.getByRole('option', { name: `#${person.id} — ${person.name}` }).click()
  await dialog.getByLabel('Bots').fill(String(bot.id))
  await page.getByRole('option', { name: `#${bot.id} — ${bot.name}` }).click()
  await expect(dialog.getByText(`#${bot.id} ${bot.name}`, { exact: true })).toBeVisible()
  await page.keyboard.press('Escape')
  await dialog.getByRole('button', { name: 'Deploy' }).click()
  await expect(page.getByRole('article', { name: 'tm-new' })).toContainText('provisioning')
  expect(service.world.traderManagers.find(({ name }) => name === 'tm-new')?.allocations).toMatchObject([
    { type: 'bot', entityId: bot.id },
    { type: 'user', entityId: person.id },
  ])
})

test('the keyboard stays with the machine that a step was taken on', async ({ page, openAs, service }) => {
  const running = service.world.traderManagers[0]
  if (!running) throw new Error('There is no trader manager')
  await openAs('Administrator', '/admin/trader-managers')
  const card = page.getByRole('article', { name: running.name })
  const status = card.getByRole('button', { name: 'Refresh' })
  await status.press('Enter')
  await expect(page.getByText('Status: Online')).toBeVisible()
  await expect(status).toBeFocused()

  const office = page.getByRole('article', { name: 'tm-office' })
  const edit = office.getByRole('button', { name: 'Edit', exact: true })
  await edit.press('Enter')
  await page.getByRole('dialog').getByLabel('Name').fill('tm-office')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(edit).toBeFocused()

  const stop = card.getByRole('button', { name: 'Stop' })
  await stop.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Stop' }).press('Enter')
  await expect(stop).toHaveCount(0)
  await expect(card).toBeFocused()
})

test('a machine keeps what a colleague changes while its form is open', async ({ page, openAs, service }) => {
  const { traderManagers, orderManagers, brokerAccounts } = service.world
  const running = traderManagers[0]
  if (!running) throw new Error('There is no trader manager')
  await openAs('Administrator', '/admin/trader-managers')
  const card = page.getByRole('article', { name: running.name })
  const file = page.getByRole('dialog', { name: `.env: ${running.name}` })
  const text = file.getByLabel('Content of .env')
  await card.getByRole('button', { name: 'View/Edit .env' }).click()
  await text.fill('MINE=1')
  running.environment = 'COLLEAGUE=1'
  await file.getByRole('button', { name: 'Save' }).click()
  const question = page.getByRole('dialog', { name: /^Replace the newer file/ })
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(question).toHaveCount(0)
  await expect(text).toHaveValue('MINE=1')
  expect(running.environment).toBe('COLLEAGUE=1')
  await file.getByRole('button', { name: 'Save' }).click()
  await question.getByRole('button', { name: 'Replace' }).click()
  await expect(page.getByText('.env saved successfully.')).toBeVisible()
  expect(running.environment).toBe('MINE=1')

  await page.goto('/admin/order-managers')
  const free = orderManagers.find(({ userId }) => !userId)
  const account = brokerAccounts.find(({ name }) => !name.startsWith('Meera'))
  if (!free || !account) throw new Error('Every order manager has an account')
  const showAccounts = await holdAnswersTo(page, 'demateAccountList')
  await page.getByRole('article', { name: free.name }).getByRole('button', { name: 'Assign Demate Account' }).click()
  const dialog = page.getByRole('dialog', { name: 'Assign Demate Account' })
  await dialog.getByLabel('Select Demate Account').click()
  await expect(page.getByText('Searching...')).toBeVisible()
  showAccounts()
  await expect(page.getByRole('option').nth(9)).toBeAttached()
  await expect(page.locator('.q-menu')).toBeInViewport({ ratio: 1 })
  await dialog.getByLabel('Select Demate Account').fill('meera')
  await page.getByRole('option', { name: 'Meera' }).click()
  free.accountId = account.id
  free.userId = account.userId
  await dialog.getByRole('button', { name: 'Assign' }).click()
  await page
    .getByRole('dialog', { name: /^Replace the linked account/ })
    .getByRole('button', { name: 'Cancel' })
    .click()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  expect(free.accountId).toBe(account.id)
})

test('a half-written order manager outlives the session, except for its token', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/order-managers')
  const open = page.getByRole('button', { name: 'New Order Manager' })
  const dialog = page.getByRole('dialog')
  await open.click()
  await dialog.getByLabel('Name', { exact: true }).fill('om-half')
  await dialog.getByLabel('Auth Token (optional)').fill('my-secret-1')
  service.sessions.revokeAll(personOf(service, 'Administrator').id)
  page.on('dialog', (question) => question.accept())
  await page.reload()
  await page.getByLabel('Email').fill('admin@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('admin-demo')
  await page.keyboard.press('Enter')
  await open.click()
  await expect(dialog.getByLabel('Name', { exact: true })).toHaveValue('om-half')
  await expect(dialog.getByLabel('Auth Token (optional)')).toHaveValue('')
  const stored = await page.evaluate(() => JSON.stringify([{ ...sessionStorage }, { ...localStorage }]))
  expect(stored).not.toContain('my-secret-1')
  problems.splice(0)
})
