import type { Position } from '../local-service/world/positions'
import { holdPosition } from '../local-service/world/trading'
import type { World } from '../local-service/world/world'
import { expect, test, type Account } from './fixtures'

const TRADER = 11

/** Runs in the page. Lays it out on paper that is narrower than the screen, and reads how its rows stand there. */
function rowsOnPaper() {
  const { width } = document.body.style
  document.body.style.width = '700px'
  dispatchEvent(new Event('beforeprint'))
  const rows = [...document.querySelectorAll('.row-window > *')].map((row) => {
    const { top, bottom } = row.getBoundingClientRect()
    return { top, bottom, isCut: row.scrollHeight > Math.ceil(bottom - top) }
  })
  document.body.style.width = width
  dispatchEvent(new Event('afterprint'))
  return rows
}

const isOpen = ({ closedAt }: Position) => closedAt === null
const LISTS: [account: Account, path: string, listed: (world: World) => Iterable<Position>][] = [
  ['Trader', '/trades/open', (world) => world.positionsOf(TRADER)],
  ['Administrator', '/admin/trades/open', (world) => world.positions.values()],
]
for (const [account, path, listed] of LISTS) {
  test(`on paper stand all open trades, each below the other: ${path}`, async ({ page, openAs, service }) => {
    const { world } = service
    const first = world.positionsOf(TRADER).find(isOpen)
    if (!first) throw new Error('No trade is open')
    for (let count = 0; count < 200; count++) holdPosition(world, first)
    await openAs(account, path)
    const shown = page.locator('.row-window > *')
    await expect(shown.first()).toBeVisible()
    await page.emulateMedia({ media: 'print' })
    const rows = await page.evaluate(rowsOnPaper)

    expect(rows).toHaveLength([...listed(world)].filter(isOpen).length)
    expect(rows.filter(({ isCut }) => isCut)).toEqual([])
    expect(rows.filter(({ top }, place) => top < (rows[place - 1]?.bottom ?? 0) - 1)).toEqual([])
    await expect.poll(() => shown.count()).toBeLessThan(50)
  })
}

for (const path of ['/reports/daily-pnl', '/reports/trade-analysis']) {
  test(`charts in the dark look are printed in the colours of the light one: ${path}`, async ({
    page,
    openAs,
    settled,
  }) => {
    await page.emulateMedia({ colorScheme: 'light' })
    await openAs('Trader', path)
    const chart = page.getByRole('main').locator('canvas').first()
    const picture = () => chart.evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL())
    await expect(chart).toBeVisible()
    await settled()
    const light = await picture()
    await page.emulateMedia({ colorScheme: 'dark' })
    await expect.poll(picture).not.toBe(light)
    await settled()
    const dark = await picture()

    // The browser takes the page right after this event.
    const taken = await chart.evaluateHandle((canvas: HTMLCanvasElement) => {
      const pictures: string[] = []
      addEventListener('beforeprint', () => pictures.push(canvas.toDataURL()))
      return pictures
    })
    await page.pdf()
    expect(await taken.jsonValue()).toEqual([light])
    await expect.poll(picture).toBe(dark)
  })
}
