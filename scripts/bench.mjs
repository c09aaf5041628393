// Measures the built client where it has to be quick: live positions on a desk, and swiped pages on a phone.
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { ensureChromium, ensurePackages, root } from './machine.mjs'

ensurePackages()
const { chromium } = await import('@playwright/test')
const { BUILT } = await import('./bench/screen.mjs')
const { measureOpenTrades } = await import('./bench/openTrades.mjs')
const { measureSwipes } = await import('./bench/swipes.mjs')

const vite = join(root, 'node_modules', 'vite', 'bin', 'vite.js')
const build = spawnSync(
  process.execPath,
  [vite, 'build', '--mode', 'demo', '--logLevel', 'warn', '--emptyOutDir', '--outDir', BUILT],
  { cwd: root, stdio: 'inherit' },
)
if (build.status) process.exit(build.status)

const browser = await chromium.launch({ executablePath: ensureChromium() })
const results = {
  ...(await measureOpenTrades(browser, 100)),
  ...(await measureOpenTrades(browser, 1000)),
  'trade feed, swiping': await measureSwipes(browser, '/trades/feeds', 500),
  'trade reel, swiping': await measureSwipes(browser, '/trades/views/reel', 250),
}
await browser.close()
console.table(results)
