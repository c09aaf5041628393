// Compares built clients on a slow phone, taking turns: when an address shows anything, when its screen, and what it
// costs on the wire. All but the ways in open signed in: node scripts/paint.mjs /login .cache/a .cache/b
import { resolve } from 'node:path'
import { ensureChromium } from './machine.mjs'
import { chromium } from '@playwright/test'
import { tsImport } from 'tsx/esm/api'
import { preview } from 'vite'

const TURNS = Number(process.env.TURNS ?? 9)
const USER = 11
const LINE = { offline: false, latency: 40, downloadThroughput: 10e6 / 8, uploadThroughput: 10e6 / 8 }

const [path = '/login', ...folders] = process.argv.slice(2)
const { createLocalService } = await tsImport('../local-service/service.ts', import.meta.url)
const { localService } = await tsImport('../local-service/vitePlugin.ts', import.meta.url)

async function serve(outDir) {
  const service = createLocalService({})
  const server = await preview({
    configFile: false,
    logLevel: 'error',
    build: { outDir: resolve(outDir) },
    preview: { port: 0, host: '127.0.0.1' },
    plugins: [localService(service)],
  })
  return { outDir, server, service, runs: [] }
}

async function open(browser, { server, service }) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true })
  const page = await context.newPage()
  const isWayIn = /^\/(login|signup|forgot|reset)/.test(path)
  if (!isWayIn) {
    const person = service.world.person(USER)
    const session = [service.sessions.start(person).token, JSON.stringify(person)]
    await page.addInitScript(([token, user]) => {
      localStorage.setItem('auth_token', token)
      localStorage.setItem('user_token', user)
    }, session)
  }
  const devtools = await context.newCDPSession(page)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', LINE)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  let bytes = 0
  let requests = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength
    requests += 1
  })
  await page.addInitScript(() => {
    let builtAt = Infinity
    new MutationObserver((_, observer) => {
      if (!document.querySelector('main')) return
      observer.disconnect()
      builtAt = performance.now()
      requestAnimationFrame((time) => (window.screenDrawnAt = time))
    }).observe(document, { subtree: true, childList: true })
    // The opening picture is smaller than any screen's text, which is thus told anew.
    new PerformanceObserver((list) => {
      window.screenPaintedAt ??= list.getEntries().find(({ startTime }) => startTime > builtAt)?.startTime
    }).observe({ type: 'largest-contentful-paint', buffered: true })
  })
  await page.goto(`http://127.0.0.1:${server.httpServer.address().port}${path}`)
  await page.waitForFunction(() => window.screenDrawnAt)
  // What loads after the first paint counts on the wire too.
  await page.waitForTimeout(2500)
  const paint = await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime)
  const screen = await page.evaluate(() => window.screenPaintedAt ?? window.screenDrawnAt)
  await context.close()
  return { paint, screen, KiB: bytes / 1024, requests }
}

const median = (values) => values.sort((one, other) => one - other)[values.length >> 1]

const browser = await chromium.launch({ executablePath: ensureChromium() })
const built = await Promise.all(folders.map(serve))
for (const one of built) await open(browser, one)
for (let turn = 0; turn < TURNS; turn++) for (const one of built) one.runs.push(await open(browser, one))
console.table(
  Object.fromEntries(
    built.map(({ outDir, runs }) => [
      outDir,
      Object.fromEntries(Object.keys(runs[0]).map((key) => [key, Math.round(median(runs.map((run) => run[key])))])),
    ]),
  ),
)
await browser.close()
for (const { server, service } of built) {
  service.close()
  await server.close()
}
process.exit()
