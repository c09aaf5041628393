import { expect, test } from './fixtures'
import { visit } from './moves'

test('a phone shows total, profits and losses, and each position', async ({ page, openAs }) => {
  await openAs('Trader', '/trades/open')
  const first = page.locator('[data-trade]').first()
  await expect(first).toContainText(/₹-?[\d,]+\.\d\d/)
  await expect(page.getByTitle('Open P&L')).toBeVisible()
  const width = await page.evaluate(() => document.documentElement.scrollWidth)
  expect(width).toBeLessThanOrEqual(390)
  const markets = page.getByTitle('Open positions by market').locator('strong')
  await expect(markets.first()).toBeVisible()
  const cut = await markets.evaluateAll((names) => names.filter((name) => name.scrollWidth > name.clientWidth).length)
  expect(cut).toBe(0)

  // The head stays in view while the list scrolls under it.
  await page.mouse.wheel(0, 600)
  await expect(page.getByRole('heading', { name: 'Open Trades' })).toBeInViewport()

  const place = await first.getByRole('button').boundingBox()
  expect(place?.width).toBeGreaterThanOrEqual(44)
  expect(place?.height).toBeGreaterThanOrEqual(44)
})

test('a trade whose figures come to need one more line shows them whole', async ({ page, openAs, service }) => {
  await openAs('Trader', '/trades/open')
  const last = page.locator('[data-trade]').last()
  const position = service.world.positions.get(Number(await last.getAttribute('data-trade')))
  if (!position) throw new Error('There is no such trade')
  position.lots = Math.floor(9_990_000 / (position.openPrice * position.contract.index.lotSize))
  position.openedAt -= 5 * 3_600_000
  await page.getByRole('button', { name: 'Refresh', exact: true }).click()
  await expect(last).toContainText('5h')
  const missing = () => last.evaluate((row) => row.scrollHeight - row.clientHeight)
  await expect.poll(missing).toBe(0)
})

test('enlarged text cuts no amount', async ({ page, openAs, service, settled }) => {
  const bot = service.world.botsOf(11).find(({ name }) => name === 'Morning Momentum')
  await openAs('Trader', '/faq')
  // What the browser does for people who have set large text on their phone: it enlarges each size, and no box.
  const enlarge = () => {
    const all = [...document.querySelectorAll<HTMLElement>('main *')]
    const sizes = all.map((part) => parseFloat(getComputedStyle(part).fontSize))
    all.forEach((part, place) => (part.style.fontSize = `${(sizes[place] ?? 0) * 2}px`))
  }
  /** Finds the amounts that reach out of the page, card, tile or row around them. */
  const cut = () =>
    [...document.querySelectorAll('.page, section, article, .stat-tile, .position-row')].flatMap((box) => {
      const { right, bottom } = box.getBoundingClientRect()
      return [...box.querySelectorAll('strong, dd, .value, .result')]
        .filter((part) => {
          const range = document.createRange()
          range.selectNodeContents(part)
          const text = range.getBoundingClientRect()
          return part.textContent.includes('₹') && (text.right > right || text.bottom > bottom)
        })
        .map((part) => part.textContent)
    })
  for (const path of [
    '/trades/open',
    '/dashboard',
    '/dashboard/live',
    '/trading/live-test',
    '/reports',
    '/trades',
    '/bots/report-snapshots',
    `/bots/${bot?.id}`,
  ]) {
    await visit(page, path)
    await settled()
    await page.evaluate(enlarge)
    await expect.poll(() => page.evaluate(cut), path).toEqual([])
  }
})
