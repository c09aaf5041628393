import { expect, test } from './fixtures'
import { tapTwice } from './moves'

test('a phone shows a bot at a glance, keeps the filters at hand and opens the bot', async ({ page, openAs }) => {
  await openAs('Trader', '/bots')
  const cards = page.getByRole('article')
  await expect(cards.first()).toContainText('TODAY P&L')
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)

  const help = 'Highest budget deployed at any point today.'
  await cards.first().getByRole('img', { name: help }).tap()
  await expect(page.getByText(help)).toBeVisible()
  await page.getByRole('heading', { name: 'Bots' }).tap()
  await expect(page.getByText(help)).toHaveCount(0)

  // The filters stay in reach, however far down the list.
  await cards.last().scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: /^FILTERS/ }).tap()
  await page.getByRole('combobox', { name: 'MODE', exact: true }).tap()
  await page.getByRole('option', { name: 'Live bots' }).tap()
  await page.getByRole('button', { name: 'CLOSE', exact: true }).tap()
  await expect(cards).toHaveCount(3)
  await page.getByRole('link', { name: 'Two Index Trend' }).tap()
  await expect(page).toHaveURL(/\/bots\/\d+$/)
})

test('two quick taps on a switch only ask', async ({ page, openAs, service, settled }) => {
  await openAs('Trader', '/bots')
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Morning Momentum')
  const card = page.getByRole('article').filter({ has: page.getByRole('link', { name: 'Morning Momentum' }) })
  await settled()
  await tapTwice(page, card.getByRole('button', { name: 'Trading' }))
  const question = page.getByRole('dialog')
  await expect(question).toContainText('All open trades will be closed.')
  await settled()
  await expect(question).toBeVisible()
  expect(bot?.isInSafeMode).toBe(false)
})
