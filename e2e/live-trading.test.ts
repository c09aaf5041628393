import { expect, test } from './fixtures'

test('opens a trade by hand, sees it everywhere, and closes it', async ({ page, openAs, service }) => {
  await openAs('Trader', '/trading/live')
  const contract = page.getByRole('button', { name: /^NIFTY \d+ PE/ }).first()
  const name = (await contract.locator('strong').innerText()).trim()
  await contract.click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'More' }).click()
  await expect(dialog.getByText(/^Exceeds script budget/)).toBeVisible()
  await expect(dialog.getByRole('button', { name: 'Confirm' })).toBeDisabled()
  await dialog.getByRole('button', { name: 'Less' }).click()
  await dialog.getByRole('button', { name: 'Confirm' }).click()
  await expect(page.getByText('Trade opened successfully')).toBeVisible()

  const held = page.getByRole('button', { name: new RegExp(`^${name}.*Invested`) })
  await expect(held).toBeVisible()
  const position = [...service.world.positions.values()].find(({ isManual }) => isManual)
  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Trades' }).click()
  await expect(page).toHaveURL('/trades')
  await expect(page.getByText(name).first()).toBeVisible()
  await page.goBack()

  await held.click()
  await page.getByRole('dialog').getByRole('button', { name: 'Close Trade' }).click()
  await expect(page.getByText('Trade closed successfully')).toBeVisible()
  await expect(held).toHaveCount(0)
  expect(position?.closedAt).not.toBeNull()
})

test('tells that an order without an answer may stand, and shows what the bot holds', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/trading/live')
  await page
    .getByRole('button', { name: /^NIFTY \d+ CE/ })
    .first()
    .click()
  const dialog = page.getByRole('dialog')
  service.behave({ fail: { openTrade: { status: 504 } } })
  await dialog.getByRole('button', { name: 'Confirm' }).click()
  await expect(dialog.getByRole('alert')).toContainText('may have been done all the same')
  await expect(dialog.getByRole('alert')).toContainText('Open trades on this script now: 0')
  problems.length = 0
})

test('saves a budget that the bot’s settings then tell', async ({ page, openAs, service }) => {
  await openAs('Trader', '/trading/live')
  const budget = page.getByLabel('Script Budget')
  await expect(budget).toHaveValue('20000')
  await budget.fill('15000')
  const bot = service.world.botsOf(11)[0]
  await expect.poll(() => bot?.maxBudgetPerScript).toBe(15_000)
})
