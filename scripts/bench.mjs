// Measures the open positions screen of the built client: frames lost, and the time from a live event to the screen.
import { spawnSync } from 'node:child_process'
import { createReadStream, existsSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import { extname, join } from 'node:path'
import { ensureChromium, ensurePackages, root } from './machine.mjs'

const SIZES = [100, 1000]
const UPDATES_PER_SECOND = 50
const SECONDS = 10
const USER = 11
const BUILT = join(root, '.cache', 'bench')
const TYPES = { '.js': 'text/javascript', '.css': 'text/css', '.svg': 'image/svg+xml', '.woff2': 'font/woff2' }

ensurePackages()
const vite = join(root, 'node_modules', 'vite', 'bin', 'vite.js')
const build = spawnSync(
  process.execPath,
  [vite, 'build', '--mode', 'demo', '--logLevel', 'warn', '--emptyOutDir', '--outDir', BUILT],
  { cwd: root, stdio: 'inherit' },
)
if (build.status) process.exit(build.status)

const { chromium } = await import('@playwright/test')
const { tsImport } = await import('tsx/esm/api')
const { createLocalService } = await tsImport('../local-service/service.ts', import.meta.url)
const { toTrade } = await tsImport('../local-service/world/tradeRecord.ts', import.meta.url)

function sendFile(request, response) {
  const asked = join(BUILT, new URL(request.url, 'http://localhost').pathname)
  const file = existsSync(asked) && statSync(asked).isFile() ? asked : join(BUILT, 'index.html')
  response.setHeader('content-type', TYPES[extname(file)] ?? 'text/html')
  createReadStream(file).pipe(response)
}

/** Runs in the page before its own code: notes when an event arrives, and when the row it changes has been painted. */
function watchPage() {
  const arrived = new Map()
  const record = (window.bench = { frames: [], delays: [], events: 0 })

  window.WebSocket = class extends WebSocket {
    constructor(...args) {
      super(...args)
      this.addEventListener('message', ({ data, timeStamp }) => {
        const { event, data: payload } = JSON.parse(data)
        if (event !== 'trade.updated') return
        record.events += 1
        const { id } = JSON.parse(payload).trade
        if (document.querySelector(`[data-trade="${id}"]`) && !arrived.has(id)) arrived.set(id, timeStamp)
      })
    }
  }

  const painted = new MessageChannel()
  let waiting = []
  painted.port1.onmessage = () => {
    const now = performance.now()
    for (const at of waiting) record.delays.push(now - at)
    waiting = []
  }
  new MutationObserver((changes) => {
    for (const { target } of changes) {
      const row = (target instanceof Element ? target : target.parentElement)?.closest('[data-trade]')
      const id = Number(row?.dataset.trade)
      if (!arrived.has(id)) continue
      waiting.push(arrived.get(id))
      arrived.delete(id)
    }
    // A message sent from within a frame is read after that frame has been painted.
    if (waiting.length) requestAnimationFrame(() => painted.port2.postMessage(null))
  }).observe(document, { subtree: true, childList: true, characterData: true })

  const frame = (time) => {
    record.frames.push(time)
    requestAnimationFrame(frame)
  }
  requestAnimationFrame(frame)
}

const share = (sorted, part) => sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * part))] ?? NaN
const ms = (value) => `${value.toFixed(1)} ms`

function report({ frames, delays, events }) {
  const steps = frames.slice(1).map((time, place) => time - frames[place])
  const usual = share(
    [...steps].sort((one, other) => one - other),
    0.5,
  )
  const lost = steps.reduce((sum, step) => sum + Math.max(0, Math.round(step / usual) - 1), 0)
  const sorted = delays.sort((one, other) => one - other)
  return {
    'events/s': Math.round(events / SECONDS),
    'frames lost': `${lost} of ${steps.length + lost}`,
    'longest frame': ms(Math.max(...steps)),
    'event to screen': ms(share(sorted, 0.5)),
    '95 %': ms(share(sorted, 0.95)),
    rows: delays.length,
  }
}

async function measure(browser, size) {
  // The clock stands still, so that nothing but the events below moves the market.
  const now = Date.now()
  const service = createLocalService({ size: { openPositions: size }, now: () => now })
  const { world } = service
  const server = createServer((request, response) =>
    service.handle(request, response, () => sendFile(request, response)),
  )
  server.on('upgrade', service.upgrade)
  await new Promise((ready) => server.listen(0, '127.0.0.1', ready))

  const page = await browser.newPage({ viewport: { width: 1366, height: 768 } })
  const person = world.person(USER)
  const session = { token: service.sessions.start(person).token, user: JSON.stringify(person) }
  await page.addInitScript(watchPage)
  await page.addInitScript(({ token, user }) => {
    localStorage.setItem('auth_token', token)
    localStorage.setItem('user_token', user)
  }, session)
  await page.goto(`http://127.0.0.1:${server.address().port}/trades/open`)
  await page.locator('[data-trade]').first().waitFor()
  await page.waitForTimeout(3000)

  const open = world.positionsOf(USER).filter(({ closedAt }) => closedAt === null)
  const shown = await page.locator('[data-trade]').evaluateAll((rows) => rows.map((row) => Number(row.dataset.trade)))
  const visible = open.filter(({ id }) => shown.includes(id))
  let sent = 0
  // Every second event is for a row on the screen; the others go round the whole list.
  const sendOne = () => {
    const among = sent % 2 ? visible : open
    const trade = toTrade(world, among[(sent >> 1) % among.length])
    const move = ((sent * 7) % 41) - 20
    const moved = { ...trade, currentLtp: trade.currentLtp + move / 20, totalPNL: trade.totalPNL + move * 5 }
    world.tell(`private-trades.open.${USER}`, 'trade.updated', () => ({ trade: moved }))
    sent += 1
  }

  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  /** Seconds of processor time that the page's main thread has used: other programs on this machine don't count. */
  const used = async () =>
    (await devtools.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration').value

  const results = {}
  for (const doing of ['watching', 'scrolling']) {
    await page.evaluate(() => Object.assign(window.bench, { frames: [], delays: [], events: 0 }))
    const usedBefore = await used()
    const started = Date.now()
    const sender = setInterval(() => {
      const due = ((Date.now() - started) / 1000) * UPDATES_PER_SECOND
      for (const before = sent; sent - before < 5 && sentSince() < due;) sendOne()
    }, 5)
    const first = sent
    const sentSince = () => sent - first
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
  await page.close()
  service.close()
  server.closeAllConnections()
  server.close()
  return results
}

const browser = await chromium.launch({ executablePath: ensureChromium() })
const results = {}
for (const size of SIZES) Object.assign(results, await measure(browser, size))
await browser.close()
console.table(results)
