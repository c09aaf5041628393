import type { Page } from '@playwright/test'
import { formatRupee } from '../src/shared/formats/formatters'
import { contractName } from '../local-service/world/contracts'
import { toTrade } from '../local-service/world/tradeRecord'
import { expect, test } from './fixtures'

/** Moves a finger up or down the middle of the screen. It rests for as long as `meanwhile` takes. */
async function swipe(page: Page, from: number, to: number, meanwhile?: () => Promise<void>): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((y) => ({ x: 195, y })) })
  await touch('touchStart', from)
  await meanwhile?.()
  for (let step = 1; step <= 5; step++) await touch('touchMove', from + ((to - from) * step) / 5)
  await touch('touchEnd')
  await devtools.detach()
}

/** Runs in the page: scrolls a box to its end, and returns how many pixels were missing. */
function scrollOn(box: Element): number {
  const missing = box.scrollHeight - box.clientHeight - Math.ceil(box.scrollTop)
  box.scrollTo(0, box.scrollHeight)
  return Math.max(missing, 0)
}

/** The card in view. Those above and below can't be used. */
const current = (page: Page) => page.locator('section:not([inert])').getByRole('article')

test('the feed replays the closed trades, one swipe after the other', async ({ page, openAs, service }) => {
  const { world } = service
  const [newest, second] = world
    .positionsOf(11)
    .filter(({ closedAt }) => closedAt !== null)
    .sort((one, other) => other.openedAt - one.openedAt || other.id - one.id)
  if (!newest || !second) throw new Error('Too few trades are closed')
  await openAs('Trader', '/trades/feeds')
  await expect(current(page)).toContainText(String(toTrade(world, newest).openAtTime))

  await swipe(page, 500, 460)
  await expect(current(page)).toContainText(String(toTrade(world, newest).openAtTime))
  // The scene that the finger has come down on makes way for the next one.
  const scene = await current(page).locator('.scene').first().elementHandle()
  await swipe(page, 600, 300, async () => scene?.waitForElementState('hidden'))
  await expect(current(page)).toContainText(String(toTrade(world, second).openAtTime))
  await expect(current(page)).toHaveAccessibleName(contractName(second.contract))
  await expect(current(page)).toContainText('TRADE OPENED')

  await current(page).getByRole('button', { name: 'Trade Details' }).tap()
  const details = page.getByRole('dialog', { name: 'Trade Details' })
  await page.keyboard.press('ArrowDown')
  await expect(details).toContainText(formatRupee(toTrade(world, second).totalPNL))
  await details.getByRole('button', { name: 'Close' }).tap()
  await expect(current(page)).toHaveAccessibleName(contractName(second.contract))
})

test('the reel opens at a trade, scrolls its card to the end and then turns the page', async ({ page, openAs }) => {
  await openAs('Trader', '/trades')
  await page.getByRole('button', { name: 'ALL', exact: true }).tap()
  const listed = page.getByRole('article').filter({ hasText: 'EXIT (CLOSE)' }).first()
  const text = await listed.innerText()
  const amounts = text.match(/₹[\d,]+\.\d\d/g) ?? []
  expect(amounts.length).toBeGreaterThan(2)

  await page.goto(`/trades/views/reel?tradeId=${/ID: (\d+)/.exec(text)?.[1]}`)
  await expect(current(page)).toContainText('Timeline')
  const told = await current(page).innerText()
  expect(amounts.filter((amount) => !told.includes(amount))).toEqual([])

  await page.keyboard.press('Home')
  const first = current(page).getByText(/^1\/\d+$/)
  await expect(first).toBeInViewport()
  await swipe(page, 600, 400)
  await expect(first).not.toBeInViewport()
  await expect(first).toHaveCount(1)

  // After a swipe the card scrolls on for a moment, and only at its end does the next one turn the page.
  await expect.poll(() => current(page).locator('.told').evaluate(scrollOn)).toBe(0)
  await swipe(page, 600, 300)
  await expect(current(page).getByText(/^2\/\d+$/)).toBeInViewport()
})

test('the reel says whether a trade failed to load or does not exist, and follows an open one', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const open = service.world.positionsOf(11).find(({ closedAt }) => closedAt === null)
  if (!open) throw new Error('No trade is open')
  service.behave({ fail: { tradeView: { status: 503 } } })
  await openAs('Trader', `/trades/views/reel?tradeId=${open.id}`)
  await expect(page.getByText('Failed to load trade.')).toBeVisible()
  service.behave()
  await page.getByRole('button', { name: 'Try again' }).tap()
  await expect(current(page)).toHaveAccessibleName(contractName(open.contract))
  open.openPrice = 10_000
  await expect(current(page)).toContainText('₹10,000.00')

  await page.goto('/trades/views/reel?tradeId=987654')
  await expect(page.getByText('Trade not found.')).toBeVisible()
  problems.length = 0
})
