// Measures the built client where it has to be quick. With the folders of other builds, as of another commit, it also
// compares how these open: npm run bench -- openings ../before/dist
import { spawnSync } from 'node:child_process'
import { relative, join } from 'node:path'
import { ensureChromium, ensurePackages, root } from './machine.mjs'

ensurePackages()
const { chromium } = await import('@playwright/test')
const { BUILT } = await import('./bench/screen.mjs')
const { measureBots } = await import('./bench/bots.mjs')
const { measureOpenings } = await import('./bench/openings.mjs')
const { measureOpenTrades } = await import('./bench/openTrades.mjs')
const { measureSwipes } = await import('./bench/swipes.mjs')

const ADMINISTRATOR = 2

const measures = {
  openings: (browser, folders) => measureOpenings(browser, [relative('', BUILT), ...folders]),
  positions: async (browser) => ({
    ...(await measureOpenTrades(browser, 100)),
    ...(await measureOpenTrades(browser, 1000)),
  }),
  bots: async (browser) => ({
    '300 bots, scrolling': await measureBots(browser, '/bots'),
    '50 bots of all users, scrolling': await measureBots(browser, '/admin/bots?perPage=50', ADMINISTRATOR),
  }),
  swipes: async (browser) => ({
    'trade feed, swiping': await measureSwipes(browser, '/trades/feeds', 500),
    'trade reel, swiping': await measureSwipes(browser, '/trades/views/reel', 250),
  }),
}
const given = process.argv.slice(2)
const chosen = given.filter((name) => name in measures)
const folders = given.filter((name) => !(name in measures))

const vite = join(root, 'node_modules', 'vite', 'bin', 'vite.js')
const build = spawnSync(
  process.execPath,
  [vite, 'build', '--mode', 'demo', '--logLevel', 'warn', '--emptyOutDir', '--outDir', BUILT],
  { cwd: root, stdio: 'inherit' },
)
if (build.status) process.exit(build.status)

const browser = await chromium.launch({ executablePath: ensureChromium() })
for (const name of chosen.length ? chosen : Object.keys(measures)) {
  console.table(await measures[name](browser, folders))
}
await browser.close()
