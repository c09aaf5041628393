import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { toTrade } from '../local-service/world/tradeRecord'
import { closePosition } from '../local-service/world/trading'
import { loseAnswersTo } from './answers'
import { expect, passTime, test } from './fixtures'
import { visit } from './moves'

const TRADER = 11

function tradesOf({ world }: LocalService, isOpen: boolean) {
  const positions = world.positionsOf(TRADER).filter(({ closedAt }) => (closedAt === null) === isOpen)
  return positions.map((position) => toTrade(world, position))
}

/** The trade that has moved least since it was opened, so that its bot keeps it open for a while. */
const newestOpen = (service: LocalService) => tradesOf(service, true).at(-1)

const rupees = (amount: unknown) => Math.abs(Number(amount)).toLocaleString('en-IN', { minimumFractionDigits: 2 })
const steps = (page: Page) => page.getByRole('main').getByRole('listitem').getByRole('button')

async function closeTrade(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Quick Actions' }).click()
  const dialog = page.getByRole('dialog', { name: 'Quick Actions' })
  const [, one, other] = /(\d+) \+ (\d+) = \?/.exec(await dialog.innerText()) ?? []
  await dialog.getByRole('spinbutton').fill(String(Number(one) + Number(other)))
  await expect(dialog.getByRole('button', { name: 'Select Action' })).toBeDisabled()
  await dialog.getByRole('button', { name: 'Close at current market price' }).click()
  await dialog.getByRole('button', { name: 'Close Trade', exact: true }).click()
  await expect(dialog).toBeHidden()
}

test('a trade moves, shows its history step by step, and is closed', async ({ page, openAs, service }) => {
  const trade = newestOpen(service)
  await openAs('Trader', `/trades?tradeId=${trade?.id}`)
  await page.getByRole('article').getByRole('link', { name: trade?.derivativeName }).click()
  await expect(page.getByRole('heading', { level: 1, name: trade?.derivativeName })).toBeVisible()
  await expect(page.getByRole('img', { name: 'Price Chart' })).toBeVisible()

  const pnl = page.getByText('Net P&L').locator('..').getByRole('strong')
  const before = await pnl.innerText()
  passTime(5)
  await expect(pnl).not.toHaveText(before)

  await steps(page).first().click()
  await expect(page.getByText('Options Tavrin Analysis')).toBeVisible()

  await closeTrade(page)
  await expect(page.getByText('Trade closed successfully')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Quick Actions' })).toHaveCount(0)
  for (const price of ['Buy Price', 'Sell Price']) await expect(page.getByText(price, { exact: true })).toBeVisible()
  await steps(page).filter({ hasText: 'Closed by hand' }).click()
  await page.getByRole('button', { name: 'Close conditions' }).click()
  await expect(page.getByText('Decision values (at close)')).toBeVisible()
  await expect(pnl).toContainText(rupees(tradesOf(service, false).find(({ id }) => id === trade?.id)?.totalPNL))

  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('article')).toContainText('EXIT (CLOSE)')
})

test('a trade that was closed after its list had loaded opens with its end', async ({ page, openAs, service }) => {
  const [trade] = tradesOf(service, true)
  await openAs('Trader', `/trades?tradeId=${trade?.id}`)
  await expect(page.getByRole('article')).toContainText('OPEN')
  passTime(1800)
  await page.getByRole('article').getByRole('link').first().click()
  await expect(steps(page).filter({ hasText: 'Close' })).toHaveAttribute('aria-pressed', 'true')
})

test('closing a trade without success or an answer is never shown as done', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const [trade] = tradesOf(service, true)
  await openAs('Trader', `/trades/${trade?.id}`)
  const refused = { status: 200, body: { success: false, message: 'The broker does not answer.' } }
  service.behave({ fail: { closeSingleTrade: refused } })
  await closeTrade(page)
  await expect(page.getByText('The broker does not answer.')).toBeVisible()

  service.behave({ fail: { closeSingleTrade: { status: 504 } } })
  await closeTrade(page)
  await expect(page.getByText(/^The service did not answer/)).toBeVisible()
  await expect(page.getByText('Trade closed successfully')).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Quick Actions' })).toBeVisible()
  problems.length = 0
})

test('a trade that is closed is not closed again, whatever becomes of its reload', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const [first, second, third] = tradesOf(service, true)
  const quickActions = page.getByRole('button', { name: 'Quick Actions' })
  const dialog = page.getByRole('dialog', { name: 'Quick Actions' })

  await openAs('Trader', `/trades/${first?.id}`)
  await quickActions.waitFor()
  service.behave({ fail: { tradeView: { status: 503 } } })
  await closeTrade(page)
  await expect(page.getByText('Trade closed successfully')).toBeVisible()
  await expect(quickActions).toHaveCount(0)
  await expect(page.getByText('Closed', { exact: true })).toBeVisible()
  const exit = page.getByRole('term').filter({ hasText: first?.isSell ? 'Buy Price' : 'Sell Price' })
  await expect(exit.locator('..')).toContainText('—')

  // The trade's bot closes it before the person does.
  service.behave()
  await visit(page, `/trades/${second?.id}`)
  await quickActions.click()
  const position = service.world.positions.get(Number(second?.id))
  if (position) closePosition(service.world, position, service.world.time())
  await expect(dialog).toContainText('This trade is closed already.')
  await dialog.getByRole('button', { name: 'Cancel' }).click()

  await visit(page, `/trades/${third?.id}`)
  await quickActions.waitFor()
  const closings = await loseAnswersTo(page, 'closeSingleTrade')
  service.behave({ fail: { tradeView: { status: 503 } } })
  await closeTrade(page)
  await expect(page.getByText(/^The service did not answer/)).toBeVisible()
  await closeTrade(page)
  await expect(page.getByText(/^It is still unknown whether this was done/)).toBeVisible()
  service.behave()
  await closeTrade(page)
  await expect(page.getByText('Closed', { exact: true })).toBeVisible()
  expect(closings.sent).toBe(1)
  problems.length = 0
})

test('staff see whose trade they look at and close, and how it moves', async ({ page, openAs, service }) => {
  const trade = newestOpen(service)
  await openAs('Administrator', `/admin/trades/${trade?.id}`)
  await expect(page.getByText('Trade of Meera Kulkarni')).toBeVisible()
  const pnl = page.getByText('Net P&L').locator('..').getByRole('strong')
  const before = await pnl.innerText()
  passTime(5)
  await expect(pnl).not.toHaveText(before)
  await page.getByRole('main').getByRole('button', { name: 'Quick Actions' }).click()
  await expect(page.getByRole('dialog')).toContainText('Trade of Meera Kulkarni')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: `Bot #${trade?.botId}` }).click()
  await expect(page).toHaveURL(`/admin/bots/${trade?.botId}`)
})

test('an enterprise bot and its trades lead to each other, not to own records with the same ids', async ({
  page,
  openAs,
  service,
}) => {
  const bot = service.world.bots.find(({ isEnterprise }) => isEnterprise)
  await openAs('Enterprise trader', `/enterprise-bots/${bot?.id}`)
  await page
    .locator('[data-tour="bot-latest-trades"]')
    .getByRole('link', { name: / (CE|PE)/ })
    .first()
    .click()
  await expect(page).toHaveURL(/\/enterprise-trades\/\d+$/)
  await page.getByRole('button', { name: `Bot #${bot?.id}` }).click()
  await expect(page).toHaveURL(`/enterprise-bots/${bot?.id}`)
})

test('staff see the trades of others, with the market data behind each step', async ({ page, openAs, service }) => {
  // The market's data are only kept for some days: the newest trade still has them.
  const trade = tradesOf(service, false).at(-1)
  await openAs('Administrator', `/admin/trades/${trade?.id}`)
  await expect(page.getByText('Net P&L')).toBeVisible()
  await page.getByRole('main').locator('a[href*="/dashboard/api-logs?marketVersion="]').click()
  await expect(page).toHaveURL(/\/dashboard\/api-logs\?marketVersion=/)
  await page.goBack()
  await expect(page.getByText('Net P&L')).toBeVisible()
})

test('three trades stand side by side with the figures of the list', async ({ page, openAs, service }) => {
  const picked = tradesOf(service, false).slice(-3)
  // The trades as the list has stored them, with figures that are out of date.
  const stored = JSON.stringify(picked.map((trade) => ({ ...trade, totalPNL: 1 })))
  await page.addInitScript((stored) => localStorage.setItem('trade_compare_user', stored), stored)
  await openAs('Trader', '/trades/compare')
  await expect(page.getByText('3 of 4 trades')).toBeVisible()
  const row = page.getByRole('row', { name: /^Net P&L/ })
  for (const { totalPNL } of picked) {
    await expect(row).toContainText(`₹${Math.round(Math.abs(Number(totalPNL))).toLocaleString('en-IN')}`)
  }
  await expect(row.getByText('(best)')).toHaveCount(1)

  await page.getByRole('button', { name: 'Remove from comparison' }).first().click()
  await expect(page.getByRole('columnheader')).toHaveCount(3)
  await page.getByRole('button', { name: 'Clear All' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Clear All' }).click()
  await expect(page.getByText('No trades selected')).toBeVisible()
})
