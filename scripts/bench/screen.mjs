import { join } from 'node:path'
import { root } from '../machine.mjs'
import { serve } from './serve.mjs'

export const BUILT = join(root, '.cache', 'bench')
/** Runs in the page before its own code. Notes when an event arrives, and when the row that it changes was painted. */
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
    // A message that is sent from within a frame arrives after that frame was painted.
    if (waiting.length) requestAnimationFrame(() => painted.port2.postMessage(null))
  }).observe(document, { subtree: true, childList: true, characterData: true })

  const frame = (time) => {
    record.frames.push(time)
    requestAnimationFrame(frame)
  }
  requestAnimationFrame(frame)
}

/** Opens a signed-in screen, with a client and a service of its own. */
export async function openScreen(browser, path, { size, person, ...options }) {
  // The service's clock stands still, so that only the events below move the market.
  const now = Date.now()
  const { origin, world, user, signIn, close: closeServer } = await serve(BUILT, { size, now: () => now })

  const page = await browser.newPage(options)
  await page.addInitScript(watchPage)
  await signIn(page, person)
  await page.goto(origin + path)
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  /** Seconds of processor time that the page's main thread has used. Other programs on the machine don't count. */
  const used = async () =>
    (await devtools.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration').value
  const close = async () => {
    await page.close()
    closeServer()
  }
  return { page, world, user, devtools, used, close }
}
