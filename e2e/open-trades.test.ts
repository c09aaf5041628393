import type { Locator, Page } from '@playwright/test'
import { notify } from '../local-service/world/notices'
import type { Position } from '../local-service/world/positions'
import { toTrade } from '../local-service/world/tradeRecord'
import { closePosition, holdPosition } from '../local-service/world/trading'
import type { World } from '../local-service/world/world'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, hearsNotifications, passTime, test, withoutAnchoring } from './fixtures'
import { visit } from './moves'

const TRADER = 11
const row = (page: Page, { id }: Position) => page.locator(`[data-trade="${id}"]`)

async function positionIn(line: Locator, world: World): Promise<Position> {
  const id = Number(await line.getAttribute('data-trade'))
  const position = world.positions.get(id)
  if (!position) throw new Error(`No position ${id}`)
  return position
}

/** The position in the first row of the screen. */
const firstShown = (page: Page, world: World) => positionIn(page.locator('[data-trade]').first(), world)

function tell(world: World, position: Position, change: { totalPNL?: number; logs?: { type: number }[] }): void {
  world.tell(`private-trades.open.${TRADER}`, 'trade.updated', () => ({
    trade: { ...toTrade(world, position), ...change },
  }))
}

/** Whether the page has joined the channel of open trades. Events are made only for listeners. */
function isHeard(world: World): boolean {
  let heard = false
  world.tell(`private-trades.open.${TRADER}`, 'test.heard', () => (heard = true))
  return heard
}

async function answerSum(page: Page): Promise<void> {
  const dialog = page.getByRole('dialog')
  const [, one, other] = /(\d+) \+ (\d+) =/.exec(await dialog.innerText()) ?? []
  const sum = Number(one) + Number(other)
  const close = dialog.getByRole('button', { name: 'Close Trade', exact: true })
  await expect(dialog.getByRole('spinbutton')).toHaveAccessibleDescription(/\d+ \+ \d+ =/)
  await dialog.getByRole('spinbutton').fill(String(sum + 1))
  await expect(close).toBeDisabled()
  await dialog.getByRole('spinbutton').fill(String(sum))
  await close.click()
}

test('a position moves by itself, and is closed once its sum is answered', async ({ page, openAs, service }) => {
  const { world } = service
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, world)

  await expect(async () => {
    tell(world, position, { totalPNL: -98_765.5 })
    await expect(row(page, position)).toContainText('₹-98,765.50', { timeout: 200 })
  }).toPass()

  await row(page, position).getByRole('button').click()
  const { derivativeName, botName, isLive } = toTrade(world, position)
  for (const told of [derivativeName, `#${position.id}`, botName, isLive ? 'LIVE' : 'PAPER'])
    await expect(page.getByRole('dialog')).toContainText(String(told))
  await answerSum(page)
  await expect(page.getByText('Trade closed successfully')).toBeVisible()
  await expect(row(page, position)).toHaveCount(0)
  expect(position.closedAt).not.toBeNull()
})

test('a closing is carried out and told although a notification is followed meanwhile', async ({
  page,
  openAs,
  service,
}) => {
  const joined = hearsNotifications(page, TRADER)
  await openAs('Trader', '/trades/open')
  await joined
  const position = await firstShown(page, service.world)
  await row(page, position).getByRole('button').click()
  const send = await holdAnswersTo(page, 'closeSingleTrade')
  await answerSum(page)
  notify(service.world, TRADER, { title: 'Target reached', message: 'A bot took its profit.', channel_type: 'bot' })
  await page.getByRole('button', { name: 'View', exact: true }).click()
  await expect(page).toHaveURL('/notifications')
  send()
  await expect(page.getByText('Trade closed successfully')).toBeVisible()
  expect(position.closedAt).not.toBeNull()
})

test('a closing that is confirmed after the session has ended is said not to be done', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, service.world)
  await row(page, position).getByRole('button').click()
  service.sessions.revokeAll(TRADER)
  await answerSum(page)
  await expect(page).toHaveURL(/^[^?]*\/login/)
  await expect(page.getByText('Your session had ended, so your last step was not done.')).toBeVisible()
  expect(position.closedAt).toBeNull()
  problems.length = 0
})

test('a trade opens without loading the page anew, or beside it', async ({ page, openAs, service, context }) => {
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, service.world)
  const link = row(page, position).getByRole('link')
  const beside = context.waitForEvent('page')
  await link.click({ modifiers: ['ControlOrMeta'] })
  const tab = await beside
  await tab.waitForLoadState()
  await tab.close()
  await expect(page).toHaveURL('/trades/open')

  let loads = 0
  page.on('load', () => (loads += 1))
  await link.click()
  await expect(page).toHaveURL(`/trades/${position.id}`)
  await page.goBack()
  await expect(row(page, position)).toBeVisible()
  expect(loads).toBe(0)
})

test('what is being read stays in its place when trades open and close above it, in Safari too', async ({
  page,
  openAs,
  service,
}) => {
  const { world } = service
  await withoutAnchoring(page)
  await openAs('Trader', '/trades/open')
  await expect.poll(() => isHeard(world)).toBe(true)
  const first = await firstShown(page, world)
  const last = await positionIn(page.locator('[data-trade]').last(), world)
  const openLike = (position: Position) => holdPosition(world, position)
  const countIn = async (market: string) => {
    const group = page.getByRole('rowgroup', { name: market, exact: true })
    return Number(/(\d+) trades?/.exec(await group.innerText())?.[1])
  }

  // The last market's trades fill the screen, so that those of the first one open and close above it.
  const [, read = last] = Array.from({ length: 20 }, () => openLike(last)).reverse()
  await expect.poll(() => countIn('SENSEX')).toBeGreaterThan(20)
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
  await expect(row(page, read)).toBeInViewport()
  const top = async () => (await row(page, read).boundingBox())?.y ?? 0
  const before = await top()
  // The account's figures in the page's head may take another line meanwhile, which is lower than a row.
  const hasStayed = async () => Math.abs((await top()) - before) < 40
  const shown = await countIn('NIFTY')
  const opened = [openLike(first), openLike(first)]
  await expect.poll(() => countIn('NIFTY')).toBe(shown + 2)
  expect(await hasStayed()).toBe(true)
  for (const position of [...opened, first]) closePosition(world, position, world.time())
  await expect.poll(() => countIn('NIFTY')).toBe(shown - 1)
  expect(await hasStayed()).toBe(true)
})

test('a trade that can’t be drawn says so in its line, until it can', async ({ page, openAs, service, problems }) => {
  const { world } = service
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, world)
  const fault = page.getByText(`Trade #${position.id} could not be shown`)
  await expect(async () => {
    tell(world, position, { logs: [{ type: 5 }] })
    await expect(fault).toBeVisible({ timeout: 200 })
  }).toPass()
  tell(world, position, {})
  await expect(row(page, position)).toBeVisible()
  await expect(fault).toHaveCount(0)
  problems.length = 0
})

test('closes exactly the trades that were counted, and says why when it may not', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { world } = service
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, world)
  await page.getByRole('button', { name: 'Close trades' }).click()
  await page.getByRole('button', { name: 'All', exact: true }).click()
  await page.getByRole('button', { name: /^Close \d+ trades$/ }).click()
  const confirm = page.getByRole('button', { name: /^Close \d+ Trade\(s\)$/ })
  const counted = Number((await confirm.textContent())?.match(/\d+/)?.[0])

  closePosition(world, position, world.time())
  const refusal = { status: 200, body: { success: false, message: 'The broker does not answer.' } }
  service.behave({ fail: { bulkCloseTrades: refusal } })
  const request = page.waitForRequest((sent) => sent.postData()?.includes('bulkCloseTrades') ?? false)
  await confirm.click()
  const { data } = (await request).postDataJSON() as { data: { tradeIds: number[] } }
  expect(data.tradeIds).toHaveLength(counted)
  await expect(page.getByText('The broker does not answer.')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  problems.length = 0
})

test('the button for the trades of one market never passes to those of another', async ({ page, openAs, service }) => {
  const { world } = service
  await openAs('Trader', '/trades/open')
  await page.getByRole('button', { name: 'Close trades' }).click()
  await page.getByRole('button', { name: 'Market', exact: true }).click()
  await page.getByRole('button', { name: 'SENSEX', exact: true }).click()
  const close = page.getByRole('button', { name: /^Close \d+ trades?$/ })
  await expect(close).toBeEnabled()
  for (const position of world.positions.values()) {
    const { derivativeName, isOrderClosed } = toTrade(world, position)
    if (!isOrderClosed && derivativeName?.includes('SENSEX')) closePosition(world, position, world.time())
  }
  await expect(close).toHaveText('Close 0 trades')
  await expect(close).toBeDisabled()
})

test('a closing that hangs holds up no other trade', async ({ page, openAs, service }) => {
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, service.world)
  const release = await holdAnswersTo(page, 'closeSingleTrade')
  await row(page, position).getByRole('button').click()
  await answerSum(page)
  const leftOut = 'One trade is being closed already and is left out here.'
  await visit(page, `/trades/${position.id}`)
  await page.getByRole('button', { name: 'Quick Actions' }).click()
  await expect(page.getByText('This trade is being closed already.')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await visit(page, '/dashboard')
  await page.getByRole('button', { name: 'Close All' }).click()
  const dialog = page.getByRole('dialog', { name: 'Close Open Trades' })
  await expect(dialog).toContainText(leftOut)
  await dialog.getByRole('checkbox').last().click()
  await dialog.getByRole('button', { name: 'Close Selected Trades' }).click()
  await expect(page.getByText('Closed 1 trade(s)')).toBeVisible()

  await visit(page, '/trades/open')
  await page.getByRole('button', { name: 'Close trades' }).click()
  await page.getByRole('button', { name: 'All', exact: true }).click()
  await expect(page.getByRole('dialog')).toContainText(leftOut)
  await page.getByRole('button', { name: /^Close \d+ trades$/ }).click()
  await page.getByRole('button', { name: /^Close \d+ Trade\(s\)$/ }).click()
  await expect(page.getByText(/^Closed \d\d trade\(s\)$/)).toBeVisible()
  expect(position.closedAt).toBeNull()
  release()
  await expect(row(page, position)).toHaveCount(0)
})

test('without the account’s summary the screen says why no trade can be closed, until it is there', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  service.behave({ fail: { getDashboard: { status: 503 } } })
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, service.world)
  const close = row(page, position).getByRole('button')
  await expect(page.getByText('Until it is there, no trade can be closed here.')).toBeVisible()
  await expect(close).toBeDisabled()
  await expect(page.getByTitle(/^Today net P&L/)).toHaveText(/—$/)
  await expect(page.getByTitle(/^Unbooked/)).toContainText(/Open [1-9]/)

  service.behave()
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(close).toBeEnabled()
  await expect(page.getByTitle(/^Today net P&L/)).toContainText(/₹/)
  problems.length = 0
})

test('closes nothing once the market has closed under the question', async ({ page, openAs }) => {
  await openAs('Trader', '/trades/open')
  await page.getByRole('button', { name: 'Close trades' }).click()
  await page.getByRole('button', { name: 'All', exact: true }).click()
  await page.getByRole('button', { name: /^Close \d+ trades$/ }).click()
  const confirm = page.getByRole('button', { name: /^Close \d+ Trade\(s\)$/ })
  await expect(confirm).toBeEnabled()
  await page.route('**/api/**', async (route) => {
    if (!route.request().postData()?.includes('"getDashboard"')) return route.fallback()
    const response = await route.fetch()
    const body = (await response.text()).replace('"isMarketOpen":true', '"isMarketOpen":false')
    return route.fulfill({ response, body })
  })
  // The prices move on, so that the page asks for the account's figures.
  passTime(5)
  const question = page.getByRole('dialog', { name: 'Close Trades?' })
  await expect(question).toContainText('The market is closed, so no trade can be closed here.')
  await expect(confirm).toBeDisabled()
})

test('a malformed list in an answer takes no trade away', async ({ page, openAs, service }) => {
  await page.route('**/api/**', async (route) => {
    const call = route.request().postData() ?? ''
    if (!/"(tradeList|getDashboard)"/.test(call)) return route.fallback()
    const response = await route.fetch()
    const text = (await response.text()).replace(/"(logs|market|openTradesByMarket)":\[/g, '"$1":{"1":1},"odd":[')
    return route.fulfill({ response, body: text })
  })
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, service.world)
  await row(page, position).getByRole('button').click()
  await answerSum(page)
  await expect(page.getByText('Trade closed successfully')).toBeVisible()
})

test('no closed trade is missed while the line is broken', async ({ page, openAs, service, problems }) => {
  const { world } = service
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, world)
  await expect.poll(() => isHeard(world)).toBe(true)

  service.dropConnections()
  closePosition(world, position, world.time())
  await expect(row(page, position)).toHaveCount(0)
  problems.length = 0
})

test('a closing whose answer is lost is not sent twice', async ({ page, openAs, service, problems }) => {
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, service.world)
  const closings = await loseAnswersTo(page, 'closeSingleTrade')
  await row(page, position).getByRole('button').click()
  await answerSum(page)
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('This trade is closed already.')
  await expect(dialog).toContainText('The service did not answer')
  await expect(dialog.getByRole('button', { name: 'Close Trade', exact: true })).toBeDisabled()
  expect(closings.sent).toBe(1)
  await dialog.getByRole('button', { name: 'Cancel' }).click()

  const bulkClosings = await loseAnswersTo(page, 'bulkCloseTrades')
  await page.getByRole('button', { name: 'Close trades' }).click()
  await page.getByRole('button', { name: 'All', exact: true }).click()
  await page.getByRole('button', { name: /^Close \d+ trades$/ }).click()
  const confirm = page.getByRole('button', { name: /^Close \d+ Trade\(s\)$/ })
  await confirm.click()
  await expect(page.getByRole('dialog', { name: 'Close Trades?' })).toContainText('These trades are closed already.')
  await expect(confirm).toBeDisabled()
  expect(bulkClosings.sent).toBe(1)
  problems.length = 0
})

test('without a live line the trades are asked for, and the head says so', async ({ page, openAs, service }) => {
  const { world } = service
  await page.routeWebSocket(/\/app\//, () => undefined)
  await openAs('Trader', '/trades/open')
  const position = await firstShown(page, world)
  closePosition(world, position, world.time())
  await expect(row(page, position)).toHaveCount(0)
  await expect(page.getByText('Not live')).toBeVisible()
})

test('a line that falls silent without closing no longer passes for live', async ({ page, openAs, service }) => {
  let isSilent = false
  await page.routeWebSocket(/.*/, (socket) => {
    const server = socket.connectToServer()
    socket.onMessage((message) => isSilent || server.send(message))
    server.onMessage((message) => isSilent || socket.send(message))
  })
  await openAs('Trader', '/trades/open')
  await expect.poll(() => isHeard(service.world)).toBe(true)
  await expect(page.locator('[data-trade]').first()).toBeVisible()
  isSilent = true
  await expect(page.getByText('Not live')).toBeVisible()
})
