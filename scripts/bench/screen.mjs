import { createReadStream, existsSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import { extname, join } from 'node:path'
import { tsImport } from 'tsx/esm/api'
import { root } from '../machine.mjs'

const { createLocalService } = await tsImport('../../local-service/service.ts', import.meta.url)

export const BUILT = join(root, '.cache', 'bench')
export const USER = 11
const TYPES = { '.js': 'text/javascript', '.css': 'text/css', '.svg': 'image/svg+xml', '.woff2': 'font/woff2' }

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

/** Opens a screen of a client and a service of its own, signed in. */
export async function openScreen(browser, path, { openPositions, ...options }) {
  // The clock stands still, so that nothing but the events below moves the market.
  const now = Date.now()
  const service = createLocalService({ size: { openPositions }, now: () => now })
  const { world } = service
  const server = createServer((request, response) =>
    service.handle(request, response, () => sendFile(request, response)),
  )
  server.on('upgrade', service.upgrade)
  await new Promise((ready) => server.listen(0, '127.0.0.1', ready))

  const page = await browser.newPage(options)
  const person = world.person(USER)
  const session = { token: service.sessions.start(person).token, user: JSON.stringify(person) }
  await page.addInitScript(watchPage)
  await page.addInitScript(({ token, user }) => {
    localStorage.setItem('auth_token', token)
    localStorage.setItem('user_token', user)
  }, session)
  await page.goto(`http://127.0.0.1:${server.address().port}${path}`)
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  /** Seconds of processor time that the page's main thread has used: other programs on this machine don't count. */
  const used = async () =>
    (await devtools.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration').value
  const close = async () => {
    await page.close()
    service.close()
    server.closeAllConnections()
    server.close()
  }
  return { page, world, devtools, used, close }
}
