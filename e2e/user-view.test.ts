import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'
import { watchSteps } from './moves'

test('staff see how a user stands, help out, and act as the user', async ({ page, openAs, service }) => {
  const trader = personOf(service, 'Trader')
  await openAs('Administrator', `/admin/users/${trader.id}`)
  const panel = (title: string) =>
    page.locator('section').filter({ has: page.getByRole('heading', { name: title, exact: true }) })
  const dialog = page.getByRole('dialog')
  const menu = async (entry: string) => {
    await page.getByRole('button', { name: 'More Actions' }).click()
    await page.getByRole('menuitem', { name: entry }).click()
  }
  await expect(panel('Overall Report')).toContainText(`${service.world.positionsOf(trader.id).length} trades`)
  await expect(page.getByText('Support (1 open)')).toBeVisible()

  await menu('Lock User')
  await expect(page.getByText('LOCKED', { exact: true })).toBeVisible()
  expect(trader.locked).toBe(true)
  await menu('Unlock User')
  await expect(page.getByText('LOCKED', { exact: true })).toHaveCount(0)

  const wallet = panel('User Information').locator('dl > div').filter({ hasText: 'Main Wallet' })
  await expect(wallet).toContainText('₹')
  const before = await wallet.innerText()
  await page.getByRole('button', { name: 'Add Credits' }).click()
  await dialog.getByLabel('Amount').fill('250')
  await dialog.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(wallet).not.toHaveText(before)
  expect(service.world.walletCredits.get(trader.id)).toBe(250)

  const [bot] = service.world.botsOf(trader.id)
  // Staff can stop a user's bot only on their own page of it.
  await expect(page.getByRole('link', { name: bot?.name })).toHaveAttribute('href', `/admin/bots/${bot?.id}`)
  await page.getByRole('button', { name: 'Reset ALL trades for this bot' }).first().click()
  await expect(dialog).toContainText(`This will delete ALL trades for bot ${bot?.name} and all related data`)
  await dialog.getByRole('button', { name: 'Reset ALL Trades' }).click()
  await expect(dialog).toHaveCount(0)
  expect(bot && service.world.positionsOfBot(bot)).toEqual([])

  await page.getByRole('button', { name: 'Deploy Order Manager' }).click()
  await dialog.getByRole('button', { name: 'Deploy', exact: true }).click()
  await expect(panel('Order Manager')).toContainText('Provisioning cloud instance')
  await expect(page.getByRole('button', { name: 'Deploy Order Manager' })).toBeDisabled()

  await menu('Impersonate User')
  await expect(page).toHaveURL('/')
  await expect(page.getByText(`Now impersonating ${trader.name}`)).toBeVisible()
})

test('no trades are deleted while a date is typed only by half, or the dates are out of order', async ({
  page,
  openAs,
  service,
  settled,
}) => {
  const trader = personOf(service, 'Trader')
  const [bot, other] = service.world.botsOf(trader.id)
  if (bot && other) other.name = bot.name
  await openAs('Administrator', `/admin/users/${trader.id}`)
  await page.getByRole('button', { name: 'Delete by Date' }).click()
  const dialog = page.getByRole('dialog')
  const remove = dialog.getByRole('button', { name: 'Delete Trades' })
  const start = dialog.getByLabel('Start Date', { exact: true })
  const end = dialog.getByLabel('End Date')
  const steps = watchSteps(page)
  await start.fill('2026-03-10')
  await end.pressSequentially('0312')
  await remove.click()
  await expect(dialog.getByText('Enter the whole date')).toBeVisible()
  await start.fill('2026-03-11')
  await remove.click()
  await settled()
  expect(steps).not.toContain('deleteUserBotTradesByDate')

  await end.fill('2026-03-12')
  await start.fill('2026-03-14')
  await expect(dialog.getByText('Before the start date')).toBeVisible()
  await expect(remove).toBeDisabled()

  await start.fill('2026-03-10')
  await expect(remove).toBeEnabled()
  await start.fill('0026-03-10')
  await expect(remove).toBeDisabled()
  await end.focus()
  await expect(dialog.getByText('Check the year')).toBeVisible()
  await dialog.getByRole('combobox', { name: /Select Bots/ }).click()
  await expect(page.getByRole('option', { name: `${bot?.name} (#${bot?.id})` })).toBeVisible()
})

test('a lock that is pressed while another step is under way tells why it has to wait', async ({
  page,
  openAs,
  service,
}) => {
  const trader = personOf(service, 'Trader')
  await openAs('Administrator', `/admin/users/${trader.id}`)
  const answer = await holdAnswersTo(page, 'enableBetaUser')
  await page.getByRole('button', { name: 'Beta Off' }).click()
  await page.getByRole('button', { name: 'More Actions' }).click()
  await page.getByRole('menuitem', { name: 'Lock User' }).click()
  await expect(page.getByText('Another step on this is still under way')).toBeVisible()
  answer()
  await expect(page.getByRole('button', { name: 'Beta On' })).toBeVisible()
  await page.getByRole('button', { name: 'More Actions' }).click()
  await page.getByRole('menuitem', { name: 'Lock User' }).click()
  await expect(page.getByText('LOCKED', { exact: true })).toBeVisible()
})

test('says how many conversations are open only once that is known', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { getUserTroubleshootData: { status: 500 } } })
  await openAs('Administrator', '/admin/users/11')
  await expect(page.getByText('Could not load some troubleshooting data')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Support', exact: true })).toBeVisible()
  problems.splice(0)
})

test('a user who failed to load can be loaded again, and a change goes to the user who is shown by then', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const newcomer = personOf(service, 'New user')
  service.behave({ fail: { getUserViewData: { status: 500, body: { message: 'Out of order' } } } })
  await openAs('Administrator', '/admin/users/11')
  const again = page.getByRole('button', { name: 'Try again' })
  await expect(again).toBeVisible()
  service.behave()
  problems.splice(0)
  await again.click()
  await expect(page.getByRole('heading', { name: personOf(service, 'Trader').name })).toBeVisible()

  await page.evaluate((path) => {
    history.pushState({}, '', path)
    dispatchEvent(new PopStateEvent('popstate', { state: {} }))
  }, `/admin/users/${newcomer.id}`)
  await expect(page.getByRole('heading', { name: newcomer.name })).toBeVisible()
  await page.getByRole('button', { name: 'Beta Off' }).click()
  await expect(page.getByRole('button', { name: 'Beta On' })).toBeVisible()
  expect(newcomer.is_beta).toBe(true)
  expect(personOf(service, 'Trader').is_beta).toBe(false)

  await page.goto('/admin/users/nobody')
  await expect(page.getByText('Invalid user ID')).toBeVisible()
  await expect(page).toHaveURL('/admin/users')
})
