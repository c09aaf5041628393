import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'

test('staff try an order, and find it in the history when no answer came', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/order-manager-playground')
  await page.getByRole('combobox', { name: 'Select Instrument' }).fill('bank nifty')
  await page.getByRole('option', { name: /CE/ }).first().click()
  const place = page.getByRole('button', { name: 'Place Order' })
  await place.click()
  await expect(page.getByRole('status').filter({ hasText: 'Order Placed' })).toContainText('Proxy (om-main')
  const history = page.getByRole('region', { name: 'Order History' })
  await expect(history.getByRole('row')).toHaveCount(2)

  // The service gets the order, but the page gets no answer.
  await page.route('**/execute', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await place.click()
  await expect(page.getByText('this may have been done all the same').first()).toBeVisible()
  await expect(history.getByRole('row')).toHaveCount(3)

  await place.click()
  const question = page.getByRole('dialog')
  await expect(question).toContainText('Place another order?')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(question).toHaveCount(0)
  expect(service.world.playgrounds.attempts).toHaveLength(2)
  expect(problems.splice(0).length).toBeGreaterThan(0)
})

for (const [account, path, name] of [
  ['Administrator', '/admin/trade-manager-playground', 'Trading Bot'],
  ['Trader', '/trading/live', 'Select Bot'],
] as const)
  test(`a letter that fits no bot changes nothing in "${name}"`, async ({ page, openAs, settled }) => {
    await openAs(account, path)
    await settled()
    const bots = page.getByRole('combobox', { name })
    await bots.focus()
    for (const key of ['ArrowDown', 'ArrowDown', '~']) await page.keyboard.press(key)
    await expect(page.getByRole('option').first()).toBeVisible()
    await page.keyboard.press('ArrowDown')
    await expect(bots).toHaveAttribute('aria-activedescendant', /./)
  })

test('the chosen number of lots still holds after a long sleep', async ({ page, openAs, service, settled }) => {
  for (const bot of service.world.bots) {
    bot.maxBudgetForBotAction = 1e7
    bot.maxBudgetPerScript = 1e7
  }
  await page.clock.install()
  await openAs('Administrator', '/admin/trade-manager-playground')
  const bot = page.getByRole('combobox', { name: 'Trading Bot' })
  await bot.click()
  await page.getByRole('option').first().click()
  const contract = page.getByRole('combobox', { name: 'Select Instrument' })
  await contract.fill('nifty')
  await page.clock.runFor(1000)
  await page.getByRole('option', { name: /CE/ }).first().click()
  await page.getByLabel('Lots').fill('3')
  const open = page.getByRole('button', { name: 'Open Trade' })
  await open.click()
  const result = page.getByRole('status').filter({ hasText: 'Trade Opened' })
  await expect(result).toBeVisible()
  const chosen = await contract.inputValue()
  expect(chosen).toContain('CE')
  await settled()

  await page.clock.fastForward('08:00:00')
  await expect(result).toBeHidden()
  await expect(contract).toHaveValue(chosen)
  await page.clock.runFor(1000)
  await open.click()
  await expect(result).toBeVisible()
  const [first, second] = [...service.world.playgrounds.trades].map((id) => service.world.positions.get(id))
  expect(second).toMatchObject({ bot: first?.bot, contract: first?.contract, lots: 3 })
})

test('a call keeps its account and its values over a sleep', async ({ page, openAs, settled }) => {
  await page.clock.install()
  const showDefaults = await holdAnswersTo(page, '/defaults')
  await openAs('Administrator', '/admin/upstox-playground')
  const account = page.locator('label').filter({ has: page.getByRole('combobox', { name: 'Demat Account' }) })
  await expect(account).toContainText('(')
  await account.press('Backspace')
  await expect(account).toContainText('Select account...')
  await page.getByRole('button', { name: 'Market Quotes' }).click()
  await page.getByText('Get Minute Prices').click()
  await page.getByLabel('Minutes').fill('7')
  showDefaults()
  await expect(page.getByLabel('Instrument')).not.toHaveValue('')
  await page.getByRole('button', { name: 'Execute' }).click()
  const answer = page.getByRole('status').filter({ hasText: 'Success' })
  await expect(answer).toBeVisible()
  await settled()

  await page.clock.fastForward('08:00:00')
  await expect(answer).toBeHidden()
  const sent = page.waitForRequest('**/upstox-playground/execute')
  await page.getByRole('button', { name: 'Execute' }).click()
  expect((await sent).postDataJSON()).toMatchObject({ account_id: null, params: { minutes: 7 } })
})

test('the late answer to a call is shown with the account that it was made for', async ({ page, openAs, settled }) => {
  await openAs('Administrator', '/admin/upstox-playground')
  const account = page.getByRole('combobox', { name: 'Demat Account' })
  const choose = async (position: number) => {
    await account.click()
    await page.getByRole('option').nth(position).click()
    await expect(page.getByRole('option')).toHaveCount(0)
  }
  await choose(0)
  await page.getByRole('button', { name: 'Market Quotes' }).click()
  await page.getByText('Get Minute Prices').click()
  const release = await holdAnswersTo(page, '/execute')
  await page.getByRole('button', { name: 'Execute' }).click()
  await choose(1)
  release()
  await settled()
  const answer = page.getByRole('status').filter({ hasText: 'Success' })
  await expect(answer).toBeHidden()
  await choose(0)
  await expect(answer).toBeVisible()
  await choose(1)
  await expect(answer).toBeHidden()
})
