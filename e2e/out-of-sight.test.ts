import { closePosition } from '../local-service/world/trading'
import type { AccountSnapshot } from '../src/types/snapshot'
import { expect, test } from './fixtures'
import { setVisibility } from './moves'

for (const path of ['/dashboard', '/trades/open', '/bots'])
  test(`${path} rests while nobody sees it, and is up to date at once when it is seen again`, async ({
    page,
    openAs,
    settled,
  }) => {
    await page.clock.install()
    await page.addInitScript(() =>
      localStorage.setItem('app_settings', '{"autoRefreshEnabled":true,"autoRefreshInterval":5}'),
    )
    const asked: string[] = []
    page.on('request', (request) => {
      const text = request.postData() ?? ''
      if (/getDashboard|tradeList|botList/.test(text)) asked.push(text)
    })
    await openAs('Trader', path)
    await expect(page.getByText('NIFTY').or(page.getByRole('article')).first()).toBeVisible()
    await page.clock.runFor(5000)
    await settled()

    await setVisibility(page, 'hidden')
    asked.length = 0
    await page.clock.runFor(20_000)
    await settled()
    expect(asked).toEqual([])

    let answer = () => {}
    const slow = new Promise<void>((resolve) => (answer = resolve))
    await page.route('**/api/v1/**', async (route) => {
      await slow
      await route.fallback()
    })
    await setVisibility(page, 'visible')
    await expect.poll(() => asked.length).toBeGreaterThan(0)
    expect(new Set(asked).size).toBe(asked.length)
    await page.clock.runFor(10_000)
    await expect(page.getByRole('status').filter({ hasText: /Updated \d+ \w+ ago/ })).toBeHidden()
    answer()
    await settled()
  })

for (const isOn of [true, false])
  test(`an open trade is asked for once when its page is seen again, with auto refresh ${isOn ? 'on' : 'off'}`, async ({
    page,
    openAs,
    settled,
  }) => {
    await page.clock.install()
    await page.addInitScript(
      (isOn) => localStorage.setItem('app_settings', JSON.stringify({ autoRefreshEnabled: isOn })),
      isOn,
    )
    // Without a line: one that comes back would load the missed events by itself.
    await page.routeWebSocket(/\/app\//, () => undefined)
    await openAs('Trader', '/trades/open')
    const id = await page.locator('[data-trade]').first().getAttribute('data-trade')
    await openAs('Trader', `/trades/${id}`)
    await expect(page.getByRole('heading', { name: 'Trade Timeline' })).toBeVisible()
    await settled()
    let times = 0
    page.on('request', (request) => {
      if (request.postData()?.includes('tradeView')) times += 1
    })
    await setVisibility(page, 'hidden')
    await page.clock.runFor(60_000)
    await setVisibility(page, 'visible')
    await expect.poll(() => times).toBeGreaterThan(0)
    await settled()
    expect(times).toBe(1)
  })

test('the dashboard shows no closed trades beside new figures when it is seen again, with auto refresh off', async ({
  page,
  openAs,
  settled,
  service: { world },
}) => {
  await page.clock.install()
  await page.addInitScript(() => localStorage.setItem('app_settings', '{"autoRefreshEnabled":false}'))
  // Without a line: the news of the closings would be asked for just before the test moves the clock.
  await page.routeWebSocket(/\/app\//, () => undefined)
  await openAs('Trader', '/dashboard')
  const closeAll = page.getByRole('button', { name: 'Close All' })
  await expect(closeAll).toBeVisible()
  await settled()
  await setVisibility(page, 'hidden')
  for (const position of world.positions.values())
    if (position.closedAt === null) closePosition(world, position, world.time())
  await page.clock.runFor(60_000)
  await setVisibility(page, 'visible')
  await expect(closeAll).toHaveCount(0)
})

test('a trade that is closed just after the market leaves the open ones, with auto refresh off too', async ({
  page,
  openAs,
  settled,
  service: { world },
}) => {
  await page.clock.install()
  await page.addInitScript(() => localStorage.setItem('app_settings', '{"autoRefreshEnabled":false}'))
  await openAs('Trader', '/trades/open')
  const first = page.locator('[data-trade]').first()
  const id = Number(await first.getAttribute('data-trade'))
  const position = world.positions.get(id)
  if (!position) throw new Error(`No position ${id}`)

  // The page only learns that the market has closed once it is seen again.
  await setVisibility(page, 'hidden')
  await page.route('**/api/v1/users', async (route) => {
    if (!route.request().postData()?.includes('getDashboard')) return route.fallback()
    const response = await route.fetch()
    const { data } = (await response.json()) as { data: AccountSnapshot }
    return route.fulfill({ response, json: { data: { ...data, isMarketOpen: false } } })
  })
  // The test moves the clock next: a request on its way would run out of time.
  await settled()
  await page.clock.runFor(60_000)
  await setVisibility(page, 'visible')
  await expect(page.getByText('Market closed').first()).toBeVisible()
  closePosition(world, position, world.time())
  const row = page.locator(`[data-trade="${id}"]`)
  await expect(row).toBeVisible()
  await settled()
  await page.clock.runFor(30_000)
  await expect(row).toHaveCount(0)
  await settled()
})
