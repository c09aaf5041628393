import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { demoAccounts } from '../local-service/world/people'
import { type Account, expect, test } from './fixtures'

/** Which record an address with an id opens: one that its visitor has, or none. */
const RECORDS: [RegExp, (world: LocalService['world'], userId?: number) => number | undefined][] = [
  [/bots\/:id/, (world, userId) => world.bots.find((bot) => bot.userId === userId)?.id],
  [/backtest\/:id/, (world, userId) => world.backtests.find((run) => run.userId === userId)?.id],
]

/** The client's own route table, as the page holds it. */
async function addresses(page: Page, { world }: LocalService, account: Account | null): Promise<string[]> {
  const userId = demoAccounts.find(({ label }) => label === account)?.id
  const idFor = (path: string) => {
    const record = RECORDS.find(([pattern]) => pattern.test(path))
    return record ? record[1](world, userId) : 1
  }
  const paths = await page.evaluate(() => {
    const root = document.querySelector('#app') as Element & {
      __vue_app__: { config: { globalProperties: { $router: { getRoutes: () => { path: string }[] } } } }
    }
    return root.__vue_app__.config.globalProperties.$router.getRoutes().map(({ path }) => path)
  })
  const existing = paths.filter((path) => !path.includes(':id') || idFor(path))
  const filled = existing.map((path) =>
    path
      .replace(':marketKey', 'nifty_50')
      .replace(':id', String(idFor(path)))
      .replace(/:catchAll.*/, 'nowhere'),
  )
  return [...new Set(filled)].filter((path) => path !== '/logout').sort()
}

/** Moves inside the page, as a click on a link does. */
async function visit(page: Page, path: string): Promise<void> {
  await page.evaluate(async (to) => {
    const root = document.querySelector('#app') as Element & {
      __vue_app__: { config: { globalProperties: { $router: { push: (to: string) => Promise<unknown> } } } }
    }
    await root.__vue_app__.config.globalProperties.$router.push(to)
  }, path)
}

async function faults(page: Page): Promise<string[]> {
  const { violations } = await new AxeBuilder({ page })
    .disableRules(['meta-viewport'])
    .exclude('.q-notifications')
    .analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.target.join(' ')} ${node.failureSummary ?? ''}`))
}

const phone = { width: 390, height: 844 }
const desktop = { width: 1366, height: 768 }

const visitors: [string, Account | null, { width: number; height: number }, (path: string) => boolean][] = [
  ['a stranger', null, phone, (path) => /^\/(login|signup|forgot|reset|google|access|nowhere)/.test(path)],
  ['a user on a phone', 'Trader', phone, (path) => !path.startsWith('/admin')],
  ['a user', 'Trader', desktop, (path) => !path.startsWith('/admin')],
  ['a new user', 'New user', desktop, (path) => !path.startsWith('/admin')],
  ['an administrator', 'Administrator', desktop, () => true],
]

for (const [name, account, viewport, isTheirs] of visitors) {
  test(`every screen opens for ${name} without a complaint`, async ({ page, openAs, problems, service }) => {
    test.setTimeout(240_000)
    await page.setViewportSize(viewport)
    if (account) await openAs(account, '/faq')
    else await page.goto('/login')
    await page.waitForLoadState('networkidle')

    const complaints: string[] = []
    const paths = (await addresses(page, service, account)).filter(isTheirs)
    expect(paths.length).toBeGreaterThan(5)
    let placeholdersSeen = 0
    for (const path of paths) {
      await visit(page, path)
      const isPlaceholder = await page.getByText("This screen isn't built yet.").isVisible()
      // One placeholder is like the next.
      if (isPlaceholder && placeholdersSeen++) continue
      await page.waitForLoadState('networkidle')
      const isScanned = account !== 'Administrator' || path.startsWith('/admin')
      const found = [...(isScanned ? await faults(page) : []), ...problems.splice(0)]
      const overflow = await page.evaluate(() => document.documentElement.scrollWidth - window.innerWidth)
      const mains = await page.getByRole('main').count()
      if (mains !== 1) found.push(`${mains} main landmarks`)
      if (overflow > 0) found.push(`${overflow} px too wide`)
      complaints.push(...found.map((fault) => `${path} ${fault}`))
    }
    complaints.push(...problems.splice(0))
    expect(complaints).toEqual([])
  })
}
