import type { Locator, Page } from '@playwright/test'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, passTime, test } from './fixtures'
import { setVisibility } from './moves'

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

const confirmTrade = (page: Page) => page.getByRole('dialog', { name: 'Confirm Trade' })

async function choose(page: Page, type: 'CE' | 'PE'): Promise<Locator> {
  const contract = new RegExp(`^NIFTY \\d+ ${type}`)
  await page.getByRole('region', { name: 'Markets' }).getByRole('button', { name: contract }).first().click()
  return confirmTrade(page)
}

test('warns before an order that follows one without an answer, on another visit too', async ({
  page,
  openAs,
  settled,
  problems,
}) => {
  await openAs('Trader', '/trading/live')
  const orders = await loseAnswersTo(page, 'openTrade')
  await (await choose(page, 'CE')).getByRole('button', { name: 'Confirm' }).click()
  const warning = confirmTrade(page).getByRole('alert')
  await expect(warning).toContainText('The last order for this bot got no answer')
  await expect(warning).toContainText('Open trades on this script now: 1')

  const release = await holdAnswersTo(page, 'getOpenTrades')
  await confirmTrade(page).getByRole('button', { name: 'Confirm' }).click()
  await confirmTrade(page).getByRole('button', { name: 'Cancel' }).click()
  release()
  await settled()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await choose(page, 'PE')
  await expect(warning).toContainText('The last order for this bot got no answer')
  await expect(warning).not.toContainText('Open trades on this script')

  await page.reload()
  const dialog = await choose(page, 'CE')
  await expect(dialog.getByRole('alert')).toContainText('The last order for this bot got no answer')
  await dialog.getByRole('button', { name: 'Confirm' }).click()
  await page.getByRole('dialog', { name: 'Send another order?' }).getByRole('button', { name: 'Cancel' }).click()
  expect(orders.sent).toBe(1)
  problems.length = 0
})

test('takes no order before the last one counts against the budget, nor one beyond what is stored', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/trading/live')
  const remaining = confirmTrade(page).getByText('Remaining').locator('..').getByRole('definition')
  await choose(page, 'PE')
  const before = await remaining.innerText()
  const release = await holdAnswersTo(page, 'getOpenTrades')
  await confirmTrade(page).getByRole('button', { name: 'Confirm' }).click()
  await expect(page.getByText('Trade opened successfully')).toBeVisible()
  await choose(page, 'CE')
  await expect(remaining).toHaveText('—')
  await expect(confirmTrade(page).getByRole('button', { name: 'Confirm' })).toBeDisabled()
  release()
  await expect(remaining).toHaveText(/₹/)
  await expect(remaining).not.toHaveText(before)

  const quantity = page.getByLabel('Quantity')
  await quantity.fill('25')
  await expect(quantity).toHaveValue('10')
  await confirmTrade(page).getByRole('button', { name: 'Cancel' }).click()

  const refusal = { status: 422, body: { message: 'The account holds less.' } }
  service.behave({ fail: { saveConfiguration: refusal } })
  await page.getByLabel('Script Budget').fill('900000')
  await expect(page.getByText('These settings are not saved. The account holds less.')).toBeVisible()
  await choose(page, 'CE')
  await quantity.fill('10')
  await expect(confirmTrade(page).getByText('Exceeds script budget (₹20,000.00)')).toBeVisible()
  problems.length = 0
})

test('switching a market or typing a budget keeps and shows what the phone has changed meanwhile', async ({
  page,
  openAs,
  service,
  settled,
}) => {
  await openAs('Trader', '/trading/live')
  const { world } = service
  const bot = world.botsOf(11).find(({ manualTradeOn }) => manualTradeOn)
  if (!bot) throw new Error('No bot trades by hand')
  const total = page.getByLabel('Total Budget')
  const script = page.getByLabel('Script Budget')
  await expect(script).toHaveValue('20000')

  // Meanwhile the user lowers the budget and switches a market off on the phone.
  bot.maxBudgetForBotAction = 25_000
  world.manualMarkets.set(bot.id, ['nifty_50', 'bank_nifty'])
  await page.getByRole('switch', { name: 'BANKNIFTY' }).click()
  await expect(total).toHaveValue('25000')
  await expect(page.getByRole('switch', { name: 'SENSEX' })).not.toBeChecked()
  await settled()
  expect(bot.maxBudgetForBotAction).toBe(25_000)
  expect(world.manualMarkets.get(bot.id)).toEqual(['nifty_50'])

  bot.maxBudgetForBotAction = 15_000
  await script.fill('9000')
  await page.getByRole('switch', { name: 'SENSEX' }).click()
  await expect(total).toHaveValue('15000')
  await expect(script).toHaveValue('9000')
  await expect.poll(() => bot.maxBudgetPerScript).toBe(9000)
  expect(bot.maxBudgetForBotAction).toBe(15_000)
  expect(world.manualMarkets.get(bot.id)).toEqual(['nifty_50', 'sensex'])
})

test('saves a budget to the settings of the bot', async ({ page, openAs, service }) => {
  await openAs('Trader', '/trading/live')
  const budget = page.getByLabel('Script Budget')
  await expect(budget).toHaveValue('20000')
  await budget.fill('15000')
  const bot = service.world.botsOf(11)[0]
  await expect.poll(() => bot?.maxBudgetPerScript).toBe(15_000)
})

test('shows the present result of a trade before it is closed', async ({ page, openAs, service }) => {
  await openAs('Trader', '/trading/live')
  await (await choose(page, 'CE')).getByRole('button', { name: 'Confirm' }).click()
  const held = page
    .getByRole('region', { name: 'Markets' })
    .locator('..')
    .getByRole('button', { name: /Invested/ })
  await expect(held).toBeVisible()
  const position = [...service.world.positions.values()].find(({ isManual }) => isManual)
  if (!position) throw new Error('Nothing was opened')

  // Another opening price changes the result, as a moving market would.
  position.openPrice = 10_000
  await held.click()
  const dialog = page.getByRole('dialog', { name: 'Close Trade' })
  await expect(dialog.getByText('Open Price').locator('..')).toContainText('₹10,000.00')
  await expect(dialog.getByText('Current P&L').locator('..')).toContainText('-₹')
  position.openPrice = 1
  await expect(dialog.getByText('Current P&L').locator('..')).toContainText('+₹')
  service.world.positions.delete(position.id)
  await expect(dialog.getByText('This trade is no longer open.')).toBeVisible()
})

test('in high contrast, the side of an order and the trades to close still look chosen', async ({ page, openAs }) => {
  await page.emulateMedia({ forcedColors: 'active' })
  const white = 'rgb(255, 255, 255)'
  await openAs('Trader', '/trading/live')
  const side = (await choose(page, 'CE')).getByRole('button', { pressed: true })
  await expect(side).toHaveText('Buy')
  await expect(side).not.toHaveCSS('background-color', white)

  await page.goto('/dashboard')
  await page.getByRole('button', { name: 'Close All' }).click()
  const all = page.getByRole('checkbox', { name: 'Select All' })
  await all.click()
  await expect(all).toBeChecked()
  await expect(all.locator('svg')).not.toHaveCSS('color', white)
})

test('an index has one price on its card after a look at another tab', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Trader', '/trading/live')
  const card = page.getByRole('article').filter({ hasText: 'Nifty 50' })
  const level = card.getByRole('strong').first()
  await expect(card).toContainText('LTP')
  await settled()
  const before = await level.innerText()
  await setVisibility(page, 'hidden')
  passTime(1200)
  await page.clock.runFor(60_000)
  await setVisibility(page, 'visible')
  await expect(level).not.toHaveText(before)
  await expect(card).toContainText(`LTP ${await level.innerText()}`)
})

test('sends no order at the price of yesterday', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Trader', '/trading/live')
  const confirm = (await choose(page, 'CE')).getByRole('button', { name: 'Confirm' })
  await expect(confirm).toBeEnabled()
  await settled()
  const orders = await loseAnswersTo(page, 'openTrade')
  await page.route('**/api/**', async (route) => {
    if (!route.request().postData()?.includes('"getSuggestedScripts"')) return route.fallback()
    const answer = await route.fetch()
    return route.fulfill({
      response: answer,
      body: (await answer.text()).replaceAll(/"cost":[\d.]+/g, '"cost":1234.5'),
    })
  })
  const release = await holdAnswersTo(page, 'getSuggestedScripts')

  await page.clock.fastForward('12:00:00')
  await confirm.click()
  release()
  const question = page.getByRole('dialog', { name: 'Trade at the new price?' })
  await expect(question).toContainText('costs ₹1,234.50 by now')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(confirmTrade(page).getByText('Estimated Cost').locator('..')).toContainText('₹1,234.50')
  expect(orders.sent).toBe(0)
})

test('shows no level for an index whose figures have not come', async ({ page, openAs, service, problems }) => {
  const refusal = { status: 503, body: { message: 'Not now' } }
  service.behave({ fail: { getDashboard: refusal, getMarketIndexTimeLogs: refusal } })
  await openAs('Trader', '/trading/live')
  const card = page.getByRole('article').filter({ hasText: 'Nifty 50' })
  await expect(card.getByText('No data')).toBeVisible()
  await expect(card).toContainText('—')
  await expect(card).not.toContainText('0.00')
  problems.length = 0
})

test('a check without an answer gives no verdict', async ({ page, openAs, service, problems }) => {
  const refusal = { status: 503, body: { message: 'Not now' } }
  service.behave({ fail: { checkToken: refusal, getStaticIpConfig: refusal } })
  await openAs('Trader', '/dashboard')
  await page.getByRole('link', { name: 'Live Trading Test' }).click()
  const retries = page.getByRole('button', { name: 'Try again' })
  await expect(retries).toHaveCount(2)
  await expect(page.getByText(/No Order Manager allocated|access token is invalid|Add Demat Account/)).toHaveCount(0)
  service.behave()
  await retries.first().click()
  await retries.last().click()
  await expect(retries).toHaveCount(0)
  problems.length = 0
})

test('takes no order while a budget field is empty, says which one still holds, and saves markets all the same', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Trader', '/trading/live')
  const { world } = service
  const bot = world.botsOf(11).find(({ manualTradeOn }) => manualTradeOn)
  if (!bot) throw new Error('No bot trades by hand')
  const budget = page.getByLabel('Script Budget')
  await expect(budget).toHaveValue('20000')
  await budget.fill('')
  await expect(page.getByText('₹20,000 still holds')).toBeVisible()
  await page.getByRole('switch', { name: 'SENSEX' }).click()
  await expect.poll(() => world.manualMarkets.get(bot.id)).toEqual(['nifty_50', 'bank_nifty'])

  const confirm = (await choose(page, 'CE')).getByRole('button', { name: 'Confirm' })
  await expect(page.getByText("One of the bot's budgets needs a number")).toBeVisible()
  await expect(confirm).toBeDisabled()
  await confirmTrade(page).getByRole('button', { name: 'Cancel' }).click()
  expect(bot.maxBudgetPerScript).toBe(20_000)
  await budget.fill('19000')
  await expect.poll(() => bot.maxBudgetPerScript).toBe(19_000)
  await choose(page, 'CE')
  await expect(confirm).toBeEnabled()
})
