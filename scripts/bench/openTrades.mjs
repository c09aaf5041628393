import { tsImport } from 'tsx/esm/api'
import { framesIn, ms, share } from './frames.mjs'
import { openScreen } from './screen.mjs'

const { toTrade } = await tsImport('../../local-service/world/tradeRecord.ts', import.meta.url)

const UPDATES_PER_SECOND = 50
const SECONDS = 10

function report({ frames, delays, events }) {
  const sorted = delays.sort((one, other) => one - other)
  return {
    'events/s': Math.round(events / SECONDS),
    ...framesIn([frames]),
    'event to screen': ms(share(sorted, 0.5)),
    '95 %': ms(share(sorted, 0.95)),
    rows: delays.length,
  }
}

/** Counts lost frames and measures the time from a live event to the screen, with this many open positions. */
export async function measureOpenTrades(browser, openPositions) {
  const viewport = { width: 1366, height: 768 }
  const { page, world, user, used, close } = await openScreen(browser, '/trades/open', {
    size: { openPositions },
    viewport,
  })
  await page.locator('[data-trade]').first().waitFor()
  await page.waitForTimeout(3000)

  const open = world.positionsOf(user).filter(({ closedAt }) => closedAt === null)
  const shown = await page.locator('[data-trade]').evaluateAll((rows) => rows.map((row) => Number(row.dataset.trade)))
  const visible = open.filter(({ id }) => shown.includes(id))
  let sent = 0
  // Every second event changes a row on the screen; the others go round the whole list.
  const sendOne = () => {
    const among = sent % 2 ? visible : open
    const trade = toTrade(world, among[(sent >> 1) % among.length])
    const move = ((sent * 7) % 41) - 20
    const moved = { ...trade, currentLtp: trade.currentLtp + move / 20, totalPNL: trade.totalPNL + move * 5 }
    world.tell(`private-trades.open.${user}`, 'trade.updated', () => ({ trade: moved }))
    sent += 1
  }

  const results = {}
  for (const doing of ['watching', 'scrolling']) {
    await page.evaluate(() => Object.assign(window.bench, { frames: [], delays: [], events: 0 }))
    const usedBefore = await used()
    const started = Date.now()
    const first = sent
    const sender = setInterval(() => {
      const due = first + ((Date.now() - started) / 1000) * UPDATES_PER_SECOND
      // After a delay, the missing events are sent a few at a time.
      for (let count = 0; count < 5 && sent < due; count++) sendOne()
    }, 5)
    while (Date.now() - started < SECONDS * 1000) {
      if (doing === 'scrolling') await page.mouse.wheel(0, Date.now() - started < SECONDS * 500 ? 120 : -120)
      await page.waitForTimeout(30)
    }
    clearInterval(sender)
    const busy = ((await used()) - usedBefore) / SECONDS
    results[`${open.length} positions, ${doing}`] = {
      ...report(await page.evaluate(() => window.bench)),
      'main thread': `${(busy * 100).toFixed(0)} % busy`,
    }
  }
  await close()
  return results
}
