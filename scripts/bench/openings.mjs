import { serve } from './serve.mjs'

const LINE = { offline: false, latency: 40, downloadThroughput: 10e6 / 8, uploadThroughput: 10e6 / 8 }
const PHONE = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true }

/**
 * The parts of each screen, in the order in which they should appear. All screens but the sign-in are opened signed in.
 */
const ADDRESSES = {
  '/dashboard': { figures: '.info-strip', client: '.q-layout .info-strip' },
  '/login': { form: 'input[type="password"]' },
}

/** Runs in the page before its own code. Notes when each part was first painted, and how far parts moved. */
function watchOpening(parts) {
  const seen = (window.opening = { moved: 0, blocked: 0 })
  const isThere = (selector) => {
    const element = document.querySelector(selector)
    return element && (element.matches('input') || element.textContent.includes('₹'))
  }
  new MutationObserver((_, observer) => {
    const open = Object.keys(parts).filter((part) => !(part in seen))
    if (!open.length) return observer.disconnect()
    for (const part of open.filter((part) => isThere(parts[part]))) {
      seen[part] = NaN
      // Runs right after the frame was painted, before all other tasks that wait for it.
      const note = () => (seen[part] = performance.now())
      requestAnimationFrame(() => scheduler.postTask(note, { priority: 'user-blocking' }))
    }
  }).observe(document, { subtree: true, childList: true, characterData: true })
  const watch = (type, note) =>
    new PerformanceObserver((list) => list.getEntries().forEach(note)).observe({ type, buffered: true })
  watch('layout-shift', ({ value, hadRecentInput }) => (seen.moved += hadRecentInput ? 0 : value))
  watch('longtask', ({ duration }) => (seen.blocked += duration - 50))
}

async function open(context, { origin, signIn }, path) {
  const page = await context.newPage()
  const parts = ADDRESSES[path]
  if (path !== '/login') await signIn(page)
  await page.addInitScript(watchOpening, parts)
  const devtools = await context.newCDPSession(page)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', LINE)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  let bytes = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  await page.goto(origin + path)
  await page.waitForFunction((names) => names.every((name) => window.opening[name] > 0), Object.keys(parts))
  // Parts that come after the first screen may move it, and their files count as well.
  await page.waitForTimeout(2500)
  const { moved, blocked, ...shown } = await page.evaluate(() => window.opening)
  const paint = await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime)
  await page.close()
  return { paint, ...shown, blocked, 'moved %': moved * 100, KiB: bytes / 1024 }
}

/**
 * The lower quartile: other work on the machine only ever adds to a time, so quick runs tell most of the client itself.
 */
const quartile = (values) => values.sort((one, other) => one - other)[values.length >> 2]
const summary = (runs) =>
  Object.fromEntries(Object.keys(runs[0]).map((key) => [key, Math.round(quartile(runs.map((run) => run[key])))]))

/**
 * Measures how many milliseconds a slow phone takes to show each part. The built clients take turns, so that other work
 * on the machine slows them all alike.
 */
export async function measureOpenings(browser, folders, turns = Number(process.env.TURNS ?? 9)) {
  const built = await Promise.all(folders.map((folder) => serve(folder)))
  const results = {}
  for (const path of Object.keys(ADDRESSES)) {
    const runs = folders.map(() => ({ cold: [], warm: [] }))
    for (let turn = 0; turn <= turns; turn++) {
      for (const [place, one] of built.entries()) {
        const context = await browser.newContext(PHONE)
        const cold = await open(context, one, path)
        const warm = await open(context, one, path)
        await context.close()
        // The first turn only warms up the server.
        if (!turn) continue
        runs[place].cold.push(cold)
        runs[place].warm.push(warm)
      }
    }
    for (const cache of ['cold', 'warm']) {
      for (const [place, folder] of folders.entries()) {
        results[`${path}, ${cache}, ${folder}`] = summary(runs[place][cache])
      }
    }
  }
  for (const one of built) one.close()
  return results
}
