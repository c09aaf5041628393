import type { Page } from '@playwright/test'
import { contractName } from '../local-service/world/contracts'
import { toTrade } from '../local-service/world/tradeRecord'
import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'

const cards = (page: Page) => page.getByRole('article')

test('filters narrow the list, pages go through it, tags take filters off', async ({ page, openAs }) => {
  await openAs('Trader', '/trades')
  await expect(page).toHaveTitle('Trades - Trade List')
  await page.getByRole('button', { name: 'ALL', exact: true }).click()
  await expect(cards(page)).toHaveCount(10)

  await page.getByRole('button', { name: /^FILTERS/ }).click()
  await page.getByRole('combobox', { name: 'P&L', exact: true }).click()
  await page.getByRole('option', { name: 'Loss', exact: true }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByText(/^Showing 1 to 10 of \d+ trades$/)).toBeVisible()
  await expect(cards(page).filter({ hasText: /NET P&L-₹/ })).toHaveCount(10)

  const first = await cards(page).first().getByText(/^ID: /).innerText()
  await page.getByRole('button', { name: 'Next page' }).click()
  await expect(page.getByText(/^Page 2 of/)).toBeVisible()
  await expect(page.getByText(first, { exact: true })).toHaveCount(0)
  await page.getByRole('button', { name: 'Last page' }).click()
  await expect(page.getByRole('button', { name: 'Next page' })).toBeDisabled()

  await page.getByRole('button', { name: 'Remove Loss' }).click()
  await expect(page.getByText(/^Page 1 of/)).toBeVisible()
  await expect(page.getByText('ACTIVE:')).toHaveCount(0)
})

test('enterprise trades open with the bot of the address', async ({ page, openAs, service }) => {
  const bot = service.world.bots.find(({ isEnterprise }) => isEnterprise)
  await openAs('Enterprise trader', `/enterprise-trades?botId=${bot?.id}`)
  await expect(cards(page)).toHaveCount(10)
  await expect(cards(page).filter({ hasText: bot?.name })).toHaveCount(10)
  await page.getByRole('button', { name: `Remove ${bot?.name}` }).click()
  await expect(page.getByText('ACTIVE:')).toHaveCount(0)
})

test("one bot's trades are shown until the list is left, and again on the way back", async ({
  page,
  openAs,
  service,
}) => {
  const { world } = service
  const open = world.positionsOf(11).filter(({ closedAt }) => closedAt === null)
  const idle = world.botsOf(11).find((bot) => !open.some((position) => position.bot === bot))
  await openAs('Trader', `/bots/${idle?.id}`)
  await page.getByRole('link', { name: 'View More' }).click()
  const tag = page.getByRole('button', { name: `Remove ${idle?.name}` })
  await expect(tag).toBeVisible()
  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Dashboard' }).click()
  await expect(page.getByRole('button', { name: 'Close All' })).toBeVisible()
  await page.goBack()
  await expect(tag).toBeVisible()

  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Trades' }).click()
  await expect(tag).toHaveCount(0)
  await expect(cards(page).filter({ hasNotText: idle?.name }).first()).toBeVisible()
})

test('a bot in which somebody has seats leads to its trades', async ({ page, openAs, service }) => {
  const { plans, seats } = service.world.investments
  const own = plans.filter(({ id }) => seats.some(({ planId, userId }) => planId === id && userId === 11))
  const bot = own.flatMap(({ bots }) => bots).find((bot) => service.world.positionsOfBot(bot).length)
  await openAs('Trader', `/my-investments/bots/${bot?.id}`)
  await page.getByRole('link', { name: 'View More' }).click()
  await expect(cards(page).filter({ hasText: bot?.name })).not.toHaveCount(0)
})

test('no figures of one period stand above the trades of another', async ({ page, openAs, service, problems }) => {
  await openAs('Trader', '/trades')
  const pnl = page.getByTitle('Profit and loss in rupees')
  await expect(pnl).toHaveText(/^P&L:\s*[+-][\d,]+$/)
  const today = await pnl.innerText()
  const release = await holdAnswersTo(page, 'tradeList')
  await page.getByRole('button', { name: 'ALL', exact: true }).click()
  await expect(pnl).toHaveText(/^P&L:\s*—$/)
  release()
  await expect(pnl).toHaveText(/^P&L:\s*[+-][\d,]+$/)
  expect(await pnl.innerText()).not.toBe(today)

  service.behave({ fail: { tradeList: { status: 503 } } })
  await page.getByRole('button', { name: 'TODAY', exact: true }).click()
  await expect(page.getByText('The trades could not be loaded')).toBeVisible()
  await expect(pnl).toHaveCount(0)
  problems.length = 0
})

for (const [account, path] of [
  ['Trader', '/trades'],
  ['Enterprise trader', '/enterprise-trades'],
] as const)
  test(`a custom range that is chosen under TODAY replaces it on ${path}`, async ({ page, openAs }) => {
    await openAs(account, path)
    await expect(cards(page).first()).toBeVisible()
    await page.getByRole('button', { name: 'TODAY', exact: true }).click()
    await expect(page.getByRole('button', { name: 'TODAY', exact: true })).toHaveAttribute('aria-pressed', 'true')
    await page.getByRole('button', { name: /^FILTERS/ }).click()
    await page.getByLabel('CUSTOM RANGE').fill('2026-03-02')
    await page.getByLabel('to', { exact: true }).fill('2026-03-06')
    await expect(cards(page).first()).toContainText(/0[2-6]\/03\/2026/)
    await expect(cards(page).filter({ hasText: /1\d\/03\/2026/ })).toHaveCount(0)
    const all = page.getByRole('button', { name: 'ALL', exact: true })
    await expect(all).toHaveAttribute('aria-pressed', 'true')
    const listed = page.waitForRequest((sent) => Boolean(sent.postData()?.includes('"tradeList"')))
    await all.click()
    await listed
  })

test('another try loads the page of the list that failed to load', async ({ page, openAs, service, problems }) => {
  await openAs('Trader', '/trades')
  await page.getByRole('button', { name: 'ALL', exact: true }).click()
  await expect(page.getByText(/^Page 1 of/)).toBeVisible()
  service.behave({ fail: { tradeList: { status: 503 } } })
  await page.getByRole('button', { name: 'Next page' }).click()
  const again = page.getByRole('button', { name: 'Try again' })
  await expect(again).toBeVisible()
  await expect(page.getByText(/^Page 1 of/)).toBeVisible()
  service.behave()
  await again.click()
  await expect(page.getByText(/^Page 2 of/)).toBeVisible()
  problems.length = 0
})

test('the keyboard stays at the pages when the last one is reached', async ({ page, openAs }) => {
  await openAs('Trader', '/trades')
  await page.getByRole('button', { name: 'ALL', exact: true }).click()
  await page.getByRole('button', { name: 'Last page' }).press('Enter')
  await expect(page.getByRole('button', { name: 'Last page' })).toBeDisabled()
  await expect(page.getByRole('navigation', { name: 'Pages' }).and(page.locator(':focus'))).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: 'First page' })).toBeFocused()
})

test('clearing the filters also clears a field that holds no number', async ({ page, openAs }) => {
  await openAs('Trader', '/trades')
  await page.getByRole('button', { name: /^FILTERS/ }).click()
  await page.getByRole('combobox', { name: 'P&L', exact: true }).click()
  await page.getByRole('option', { name: 'Loss', exact: true }).click()
  const id = page.getByRole('spinbutton', { name: 'TRADE ID' })
  await id.pressSequentially('12-')
  const isUnreadable = () => id.evaluate((field: HTMLInputElement) => field.validity.badInput)
  expect(await isUnreadable()).toBe(true)
  await page.getByRole('button', { name: 'CLEAR ALL' }).click()
  await expect.poll(isUnreadable).toBe(false)
})

test('a button says that the trades are of yesterday, and removed tags lead back to today and to all days', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/trades')
  const period = page.getByRole('group', { name: 'Period' })
  const pressed = period.locator('[aria-pressed="true"]')
  await period.getByRole('button', { name: 'TODAY' }).click()
  await page.getByRole('button', { name: /^FILTERS/ }).click()
  await page.getByRole('combobox', { name: 'DATE', exact: true }).click()
  await page.getByRole('option', { name: 'Yesterday', exact: true }).click()
  await expect(pressed).toHaveText('YESTERDAY')
  await page.getByRole('button', { name: 'Remove Yesterday' }).click()
  await expect(pressed).toHaveText('TODAY')
  await expect(period.getByRole('button')).toHaveCount(2)
  await page.getByRole('button', { name: 'Remove Today' }).click()
  await expect(pressed).toHaveText('ALL')
  await expect(page.getByRole('button', { name: 'Remove Today' })).toHaveCount(0)
})

test('two trades are picked from the list and compared', async ({ page, openAs }) => {
  await openAs('Trader', '/trades')
  for (const place of [0, 1]) await cards(page).nth(place).getByRole('button', { name: 'Add to comparison' }).click()
  const ids = await Promise.all([0, 1].map((place) => cards(page).nth(place).getByText(/^ID: /).innerText()))
  await page.getByRole('button', { name: 'Compare 2 trades (2/4)' }).click()
  for (const id of ids) await expect(page.getByRole('columnheader', { name: `#${id.slice(4)}` })).toBeVisible()
})

test('a trade closed from the dashboard stands in the list with the same figures', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Trader', '/dashboard')
  await page.getByRole('button', { name: 'Close All' }).click()
  const dialog = page.getByRole('dialog', { name: 'Close Open Trades' })
  const position = service.world.positionsOf(11).find(({ closedAt }) => closedAt === null)
  if (!position) throw new Error('No trade is open')
  await dialog.getByText(contractName(position.contract)).first().click()
  await expect(dialog.getByText(/\(1 \/ \d+ selected\)/)).toBeVisible()
  await dialog.getByRole('button', { name: 'Close Selected Trades' }).click()
  await expect(page.getByText('Closed 1 trade(s)')).toBeVisible()
  await expect(dialog).toBeHidden()

  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Trades' }).click()
  const mode = position.isLive ? 'live' : 'paper'
  await page.getByRole('button', { name: `Show ${mode} trades only` }).click()
  await page.getByRole('button', { name: /^FILTERS/ }).click()
  await page.getByLabel('TRADE ID').fill(String(position.id))
  await page.keyboard.press('Escape')
  const { totalPNL, closedAtTime } = toTrade(service.world, position)
  const pnl = Math.abs(Number(totalPNL)).toLocaleString('en-IN', { minimumFractionDigits: 2 })
  await expect(cards(page)).toHaveCount(1)
  await expect(cards(page)).toContainText(`₹${pnl}`)
  await expect(cards(page)).toContainText(`EXIT (CLOSE)`)
  await expect(cards(page)).toContainText(closedAtTime ?? 'closed')
})
