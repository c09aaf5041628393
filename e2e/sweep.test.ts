import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import { type Account, expect, personOf, test } from './fixtures'
import { routeTable, visit } from './moves'
import { answerOddly, ODD_ANSWERS } from './oddAnswers'
import { withRecord } from './records'

// Parts that are still fading in have no final colours to check.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

/** Looks for faults on the page. The frame is the same around every screen, so it is checked only once. */
async function faults(page: Page, isFrameKnown: boolean): Promise<string[]> {
  const isLoaded = await page.evaluate(() => 'axe' in window)
  const axe = new AxeBuilder({ page, ...(isLoaded && { axeSource: 'undefined' }) })
    .setLegacyMode()
    .options({ resultTypes: ['violations'], rules: { 'meta-viewport': { enabled: false } } })
    .exclude('.q-notifications')
  if (isFrameKnown) axe.exclude('.q-header').exclude('.q-drawer')
  const { violations } = await axe.analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.target.join(' ')} ${node.failureSummary ?? ''}`))
}

const phone = { width: 390, height: 844 }
const desktop = { width: 1366, height: 768 }
const isStaffs = (path: string) => path.startsWith('/admin')
const notStaff = (path: string) => !isStaffs(path)

/** A screen without a list, to begin on. The staff's routes are known once a staff screen has been opened. */
const startOf = (account: Account) => (account === 'Administrator' ? '/admin/commands' : '/faq')

interface Visitor {
  name: string
  account?: Account
  viewport: { width: number; height: number }
  isTheirs: (path: string) => boolean
  /** The number of tests that share the person's screens. They run side by side. */
  parts: number
}

const visitors: Visitor[] = [
  {
    name: 'a stranger',
    viewport: phone,
    isTheirs: (path) => /^\/(login|signup|forgot|reset|google|access|nowhere)/.test(path),
    parts: 1,
  },
  { name: 'a user on a phone', account: 'Trader', viewport: phone, isTheirs: notStaff, parts: 4 },
  { name: 'a user', account: 'Trader', viewport: desktop, isTheirs: notStaff, parts: 4 },
  { name: 'a new user', account: 'New user', viewport: desktop, isTheirs: notStaff, parts: 3 },
  {
    name: 'an enterprise trader',
    account: 'Enterprise trader',
    viewport: desktop,
    isTheirs: (path) => path.startsWith('/enterprise'),
    parts: 1,
  },
  { name: 'an administrator', account: 'Administrator', viewport: desktop, isTheirs: () => true, parts: 14 },
]

for (const { name, account, viewport, isTheirs, parts } of visitors) {
  for (let part = 0; part < parts; part++) {
    test(`every screen opens for ${name} without a complaint, ${part + 1} of ${parts}`, async ({
      page,
      service,
      openAs,
      problems,
      settled,
    }) => {
      test.setTimeout(120_000)
      await page.setViewportSize(viewport)
      if (account) await openAs(account, startOf(account))
      else await page.goto('/login')
      await settled()

      const person = account ? personOf(service, account) : undefined
      const complaints: string[] = []
      const paths = (await routeTable(page)).filter(isTheirs)
      expect(paths.length).toBeGreaterThan(3)
      expect(paths.some(isStaffs)).toBe(account === 'Administrator')
      const seen = new Set<string>()
      let isFrameKnown = false
      for (const route of paths.filter((_, place) => place % parts === part)) {
        const { path, record } = withRecord(route, service.world, person)
        if (record === 'none') continue
        const shown = await visit(page, path)
        // Some addresses lead to the same screen.
        if (seen.has(shown)) continue
        await settled()
        const found = problems.splice(0)
        if (account !== 'Administrator' || isStaffs(path)) {
          let inPage = await faults(page, isFrameKnown)
          // A live screen may have changed while it was checked: only faults that stay count.
          if (inPage.length) {
            await settled()
            inPage = await faults(page, isFrameKnown)
          }
          found.push(...inPage)
          isFrameKnown = true
        }
        seen.add(shown)
        if (record === 'unknown') found.push('shows records that e2e/records.ts cannot find')
        const icons = await page.locator('.from-whole-font').allTextContents()
        if (icons.length) found.push(`brings the whole icon font for ${icons.join(', ')}`)
        const overflow = await page.evaluate(() => document.documentElement.scrollWidth - window.innerWidth)
        if (overflow > 0) found.push(`${overflow} px too wide`)
        complaints.push(...found.map((fault) => `${path} ${fault}`))
      }
      complaints.push(...problems.splice(0))
      expect(complaints).toEqual([])
    })
  }
}

/** The client's text in place of a row or a part that it could not draw. */
const NOT_SHOWN = 'This could not be shown'

for (const { what, change, mayTell } of ODD_ANSWERS) {
  for (const { account, isTheirs, parts } of [
    { account: 'Trader', isTheirs: notStaff, parts: 2 },
    { account: 'Administrator', isTheirs: isStaffs, parts: 3 },
  ] as const) {
    for (let part = 0; part < parts; part++) {
      test(`no screen of the ${account} breaks on ${what}, ${part + 1} of ${parts}`, async ({
        page,
        service,
        openAs,
        problems,
        settled,
      }) => {
        test.setTimeout(120_000)
        await openAs(account, startOf(account))
        await settled()
        await answerOddly(page, change)
        const complaints: string[] = []
        const seen = new Set<string>()
        const paths = (await routeTable(page)).filter(isTheirs)
        expect(paths.length).toBeGreaterThan(20)
        for (const route of paths.filter((_, place) => place % parts === part)) {
          const { path, record } = withRecord(route, service.world, personOf(service, account))
          const shown = record ? undefined : await visit(page, path)
          if (!shown || seen.has(shown)) continue
          seen.add(shown)
          await settled()
          const found = problems.splice(0).filter((problem) => !mayTell || problem.startsWith('uncaught'))
          // An alert stands in place of a whole screen or list.
          const gone = (mayTell ? page.getByRole('alert') : page.locator('body')).filter({ hasText: NOT_SHOWN })
          if (await gone.count()) found.push(NOT_SHOWN)
          complaints.push(...found.map((fault) => `${path} ${fault}`))
        }
        expect(complaints).toEqual([])
      })
    }
  }
}
