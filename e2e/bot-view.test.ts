import type { Page } from '@playwright/test'
import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'

test('opens a bot from the list, changes its budget, pauses it and follows a trade', async ({
  page,
  openAs,
  service,
  settled,
}) => {
  await openAs('Trader', '/bots')
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Morning Momentum')
  await page.getByRole('link', { name: 'Morning Momentum' }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Morning Momentum' })).toBeVisible()
  await expect(page.getByText(/^Unbooked \(\d+ open\)$/)).toBeInViewport()
  await expect(page.getByRole('img', { name: 'Daily P&L' })).toBeInViewport()

  await page.getByRole('button', { name: 'Edit Max Budget (Bot)' }).click()
  await page.getByRole('spinbutton', { name: 'Max Budget (Bot)' }).fill('60000')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Setting updated')).toBeVisible()
  await expect(page.getByText('₹60,000', { exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Edit Max Budget (Bot)' })).toBeFocused()
  expect(bot?.maxBudgetForBotAction).toBe(60_000)

  // Until the bot has loaded anew, it takes no further step.
  await settled()
  await page.getByRole('switch', { name: 'Safe Mode', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Pause' }).click()
  await expect(page.getByText('Trading paused')).toBeVisible()
  await expect(page.getByText('Safe Mode · ')).toBeVisible()
  await expect(page.getByText(/^Unbooked/)).toHaveCount(0)
  expect(bot?.isInSafeMode).toBe(true)

  // Its open trades were closed, and take their places in the list.
  await settled()
  const [latest] = [...service.world.positions.values()].filter((position) => position.bot === bot).reverse()
  await page.locator('[data-tour="bot-latest-trades"]').getByRole('link', { name: 'Closed' }).first().click()
  await expect(page).toHaveURL(`/trades/${latest?.id}`)
})

test('leaves alone what another tab has changed while a form was open, and a setting that nobody touched', async ({
  page,
  openAs,
  service,
}) => {
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Two Index Trend')
  if (!bot) throw new Error('The bot is missing')
  bot.enableMarkets = 'nifty_50,sensex'
  await openAs('Trader', `/bots/${bot.id}`)
  await page.getByRole('button', { name: 'Edit Enable Markets' }).click()
  const markets = page.getByRole('dialog', { name: 'Enable Markets' })
  await markets.getByRole('checkbox', { name: 'Bank Nifty' }).click()
  bot.enableMarkets = 'nifty_50'
  await markets.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Markets updated')).toBeVisible()
  expect(bot.enableMarkets).toBe('nifty_50,bank_nifty')

  await page.getByRole('button', { name: 'Edit Max Budget (Bot)' }).click()
  bot.maxBudgetForBotAction = 12_000
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('button', { name: 'Edit Max Budget (Bot)' })).toBeFocused()
  expect(bot.maxBudgetForBotAction).toBe(12_000)
})

test('the editor of all settings outlives a session that ends, and lays its changes over the bot as it is by now', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Two Index Trend')
  if (!bot) throw new Error('The bot is missing')
  await openAs('Trader', `/bots/${bot.id}`)
  const editor = page.getByRole('dialog', { name: 'Edit Bot Configuration' })
  const edit = page.getByRole('button', { name: 'Edit All', exact: true })
  await edit.click()
  await editor.getByRole('spinbutton', { name: 'Max Lot/Script' }).fill('4')
  // Any other request would end the session on the page before the press does.
  await settled()
  service.sessions.revokeAll(personOf(service, 'Trader').id)
  await editor.getByRole('button', { name: 'Save Changes' }).click()

  await page.getByLabel('Email').fill('trader@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('trader-demo')
  await page.keyboard.press('Enter')
  bot.maxBudgetPerScript = 7000
  await edit.click()
  await expect(editor.getByText('What you had written here is back.')).toBeVisible()
  await expect(editor.getByRole('spinbutton', { name: 'Max Lot/Script' })).toHaveValue('4')
  await editor.getByRole('button', { name: 'Save Changes' }).click()
  await expect(page.getByText('Bot updated successfully')).toBeVisible()
  expect(bot).toMatchObject({ allowedLot: 4, maxBudgetPerScript: 7000 })

  await edit.click()
  await expect(editor.getByRole('button', { name: 'Save Changes' })).toBeDisabled()
  await expect(editor.getByText('What you had written here is back.')).toHaveCount(0)
  problems.length = 0
})

test('deletes a bot, also one without a name, and leads to the list if another tab has deleted it before', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  const { world } = service
  for (const state of ['named', 'nameless', 'gone']) {
    const isFirst = state === 'named'
    const [bot] = world.botsOf(11)
    if (!bot) throw new Error('The trader has no bot')
    if (state === 'nameless') bot.name = ''
    if (isFirst) await openAs('Trader', `/bots/${bot.id}`)
    else await page.goto(`/bots/${bot.id}`)
    await page.getByRole('button', { name: 'Stop', exact: true }).click()
    await expect(page.getByText(`Deactivate "${bot.name || `Bot #${bot.id}`}"?`)).toBeVisible()
    await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
    await page.getByRole('button', { name: 'More', exact: true }).click()
    await page.getByText('Delete Bot', { exact: true }).click()
    const dialog = page.getByRole('dialog')
    await dialog.getByRole('button', { name: 'Continue' }).click()
    await expect(dialog.getByRole('button', { name: 'Delete Permanently' })).toBeDisabled()
    // The browser's translator would show a name that the dialog doesn't take.
    await expect(dialog.getByText(bot.name || `Bot #${bot.id}`)).toHaveAttribute('translate', 'no')
    await dialog.getByLabel('Bot name').fill(bot.name || `Bot #${bot.id}`)
    if (state === 'gone') world.bots.splice(world.bots.indexOf(bot), 1)
    await dialog.getByRole('button', { name: 'Delete Permanently' }).click()
    await expect(page).toHaveURL('/bots')
    await settled()
    expect(world.bots).not.toContain(bot)
    if (state !== 'gone') expect(problems).toEqual([])
  }
  problems.length = 0
})

async function turn(page: Page, what: 'Start' | 'Stop', ok: 'Activate' | 'Deactivate'): Promise<void> {
  await page.getByRole('button', { name: what, exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: ok }).click()
}

/** Waits until the bot has loaded anew or failed to: until then the switch takes no second press. */
const shown = (page: Page, next: 'Start' | 'Stop') =>
  expect(page.getByRole('button', { name: next, exact: true })).toBeEnabled()

test('a stopped bot is shown as stopped at once, and takes no further step while its state could not be loaded', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Morning Momentum')
  await openAs('Trader', `/bots/${bot?.id}`)
  await expect(page.getByText('ACTIVE', { exact: true })).toBeVisible()
  await holdAnswersTo(page, 'botList')
  await turn(page, 'Stop', 'Deactivate')
  await expect(page.getByText('INACTIVE', { exact: true })).toBeVisible()
  await shown(page, 'Start')

  service.behave({ fail: { botShow: { status: 503 } } })
  await turn(page, 'Start', 'Activate')
  await expect(page.getByText('Bot activated')).toBeVisible()
  await shown(page, 'Stop')
  await page.getByRole('button', { name: 'To Paper' }).click()
  await expect(page.getByText('its result could not be loaded')).toBeVisible()
  service.behave()
  await page.getByRole('button', { name: 'To Paper' }).click()
  await expect(page.getByText('What is shown is up to date again')).toBeVisible()
  expect(bot).toMatchObject({ status: true, isLive: true })
  problems.length = 0
})

test("edits and pauses a user's bot as an administrator, and reads who changed what", async ({
  page,
  openAs,
  service,
  settled,
}) => {
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Bank Swing')
  await openAs('Administrator', `/admin/bots/${bot?.id}`)
  await expect(page.getByRole('region', { name: 'Owner' })).toContainText('Meera Kulkarni')

  await page.getByRole('button', { name: 'Edit All', exact: true }).click()
  const editor = page.getByRole('dialog', { name: 'Edit Bot Configuration' })
  await expect(editor.getByRole('button', { name: 'Save Changes' })).toBeDisabled()
  await editor.getByRole('spinbutton', { name: 'Max Lot/Script' }).fill('4')
  await editor.getByRole('button', { name: 'Save Changes' }).click()
  await expect(page.getByText('Bot updated successfully')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'Max Lot/Script' })).toContainText('Arjun Menon')
  await settled()

  await page.getByRole('button', { name: 'More', exact: true }).click()
  await page.getByText('Quick Actions', { exact: true }).last().click()
  const actions = page.getByRole('dialog', { name: 'Quick Actions' })
  await actions.getByRole('radio', { name: 'Close All Open Trades' }).click()
  await expect(actions.getByRole('status')).toHaveText(/stays active and may open new trades/)
  await actions.getByRole('radio', { name: 'Trading' }).click()
  await expect(actions.getByRole('status')).toHaveText(/All open trades will be closed/)
  const [a = 0, b = 0] = (await actions.getByText('Confirm:').innerText()).match(/\d+/g)?.map(Number) ?? []
  await actions.getByRole('button', { name: String(a + b), exact: true }).click()
  await actions.getByRole('button', { name: 'Trading', exact: true }).click()
  await expect(page.getByText('Trading paused')).toBeVisible()
  expect(bot).toMatchObject({ allowedLot: 4, isInSafeMode: true })

  await page.getByRole('button', { name: 'Show Raw Logs' }).click()
  await expect(page.getByLabel('Raw logs', { exact: true })).toBeVisible()
})

test('keeps account and strategy of a bot whose ids come as texts, and a strategy that is no longer offered', async ({
  page,
  openAs,
  service,
}) => {
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Morning Momentum')
  await page.route('**/api/**', async (route) => {
    const isOffer = route.request().postData()?.includes('"botAvailableStrategies"')
    if (!isOffer && !route.request().postData()?.includes('"botShow"')) return route.fallback()
    const response = await route.fetch()
    const text = (await response.text()).replaceAll(/"(demate_accounts_model_id|strategies_id)":(\d+)/g, '"$1":"$2"')
    return route.fulfill({ response, body: isOffer ? '{"data":[{"id":"4","name":"Other"}]}' : text })
  })
  await openAs('Trader', `/bots/${bot?.id}`)
  await page.getByRole('button', { name: 'Edit Strategies' }).click()
  await expect(page.getByRole('combobox', { name: 'Strategy' })).not.toHaveValue(/^\d*$/)
  await page.getByRole('button', { name: 'Edit All', exact: true }).click()
  const editor = page.getByRole('dialog', { name: 'Edit Bot Configuration' })
  await expect(editor.getByRole('combobox', { name: 'Demate Account' })).not.toHaveValue(/^\d*$/)
  await editor.getByRole('spinbutton', { name: 'Max Lot/Script' }).fill('4')
  await editor.getByRole('button', { name: 'Save Changes' }).click()
  await expect.poll(() => bot?.allowedLot).toBe(4)
})

test('the editor saves nothing while a number is missing, and tells accounts of one name apart', async ({
  page,
  openAs,
  service,
}) => {
  const { world } = service
  const bot = world.botsOf(11).find(({ name }) => name === 'Two Index Trend')
  const [account] = world.brokerAccountsOf(11)
  if (!bot || !account) throw new Error('The bot or its account is missing')
  const second = { ...account, id: 1999 }
  world.brokerAccounts.push(second)
  bot.safeModeTargetLoss = 4000
  await openAs('Trader', `/bots/${bot.id}`)
  await page.getByRole('button', { name: 'Edit All', exact: true }).click()
  const editor = page.getByRole('dialog', { name: 'Edit Bot Configuration' })
  await editor.getByRole('combobox', { name: 'Demate Account' }).click()
  await page.getByRole('option', { name: `${account.name} (#1999)` }).click()

  const save = editor.getByRole('button', { name: 'Save Changes' })
  const limit = editor.getByRole('spinbutton', { name: 'Safe Mode Loss Target' })
  await expect(save).toBeEnabled()
  await limit.press('End')
  await limit.press('-')
  await expect(editor.getByText('Enter a number')).toBeVisible()
  await expect(save).toBeDisabled()
  await limit.press('Tab')
  await expect(limit).not.toBeFocused()
  // The label floats above the field's text, which it would cover otherwise.
  await expect(
    editor.locator('.q-field--float').filter({ has: page.getByLabel('Safe Mode Loss Target') }),
  ).toBeVisible()
  await limit.fill('')
  await expect(editor.getByText('Required')).toBeVisible()
  await expect(save).toBeDisabled()
  await limit.fill('5000')

  await editor.getByRole('button', { name: 'Advanced' }).click()
  await editor.getByRole('spinbutton', { name: 'Upper Strike Range' }).fill('')
  await editor.getByRole('button', { name: 'Basic' }).click()
  await expect(editor.getByText('Upper Strike Range needs a number.')).toBeVisible()
  await expect(save).toBeDisabled()
  await editor.getByRole('button', { name: 'Advanced' }).click()
  await editor.getByRole('spinbutton', { name: 'Upper Strike Range' }).fill('500')
  await save.click()
  await expect(page.getByText('Bot updated successfully')).toBeVisible()
  expect(bot).toMatchObject({ safeModeTargetLoss: 5000, upperRangeLimit: 500, demate_accounts_model_id: 1999 })
})
