import type { Page } from '@playwright/test'
import { notify } from '../local-service/world/notices'
import { holdAnswersTo } from './answers'
import { expect, hearsNotifications, test } from './fixtures'
import { visit } from './moves'

/** The client's router and session store, as they lie in the page. */
interface Client {
  $router: { resolve: (path: string) => { matched: { path: string }[] }; push: (path: string) => Promise<unknown> }
  $pinia: { _s: Map<string, { storeToken: (token: string, user: unknown, grant: unknown) => void }> }
}
declare global {
  interface HTMLElement {
    __vue_app__?: { config: { globalProperties: Client } }
  }
}

/** The menu entries whose address no route knows. */
const deadEntries = (page: Page) =>
  page.getByRole('navigation', { name: 'Pages' }).evaluate((menu) => {
    const router = document.getElementById('app')?.__vue_app__?.config.globalProperties.$router
    const paths = [...menu.querySelectorAll('a')].map((link) => link.getAttribute('href') ?? '')
    const dead = paths.filter((path) => router?.resolve(path).matched.at(-1)?.path.includes('catchAll') !== false)
    return { count: paths.length, dead }
  })

test('every menu entry leads to a screen, for users and for staff', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/logs')
  const menu = page.getByRole('navigation', { name: 'Pages' })
  await expect(menu.getByRole('link', { name: 'Log Files' })).toHaveAttribute('aria-current', 'page')
  expect(await deadEntries(page)).toEqual({ count: 79, dead: [] })

  await page.getByRole('button', { name: 'User', exact: true }).click()
  await expect(menu.getByRole('link', { name: 'Dashboard v2' })).toBeVisible()
  const { count, dead } = await deadEntries(page)
  expect(dead).toEqual([])
  expect(count).toBeGreaterThan(20)

  await page.getByPlaceholder('Search pages...').fill(' user app')
  await menu.getByRole('link', { name: 'User Approvals' }).click()
  await expect(page).toHaveURL('/admin/user-approvals')
  await expect(page.getByPlaceholder('Search pages...')).toHaveValue('')
})

test('the menu opens at the page that an address names', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/campaigns')
  const current = page.getByRole('navigation', { name: 'Pages' }).getByRole('link', { name: 'Campaigns' })
  await expect(current).toHaveAttribute('aria-current', 'page')
  await expect(current).toBeInViewport({ ratio: 1 })
})

test('the menu keeps the opened page in sight when the plan adds entries above it', async ({ page, openAs }) => {
  await page.setViewportSize({ width: 1366, height: 620 })
  const releasePlan = await holdAnswersTo(page, 'getPlan')
  const releaseSummary = await holdAnswersTo(page, 'getDashboard')
  await openAs('Trader', '/account/usage-rewards')
  const menu = page.getByRole('navigation', { name: 'Pages' })
  const opened = menu.getByRole('link', { name: 'Usage & Rewards' })
  await expect(opened).toBeInViewport({ ratio: 1 })
  await expect(menu.getByRole('link', { name: 'Live Trading Test' })).toHaveCount(0)
  releasePlan()
  releaseSummary()
  await expect(menu.getByRole('link', { name: 'Live Trading Test' })).toHaveCount(1)
  await expect(opened).toBeInViewport({ ratio: 1 })
})

test('the menu stays in place while a long page scrolls', async ({ page, openAs }) => {
  await openAs('Trader', '/dashboard')
  await expect(page.getByText('Market Indices')).toBeVisible()
  await page.evaluate(() => window.scrollTo(0, document.documentElement.scrollHeight))
  await expect(page.getByText('Market Indices')).not.toBeInViewport()
  await expect(page.getByPlaceholder('Search pages...')).toBeInViewport()
})

test('a menu group opens under the pointer, and the lowest one shows what it opens', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin')
  const menu = page.getByRole('navigation', { name: 'Pages' })
  const group = menu.getByRole('button', { name: 'Logs' })
  await group.hover()
  const place = await group.boundingBox()
  await group.click()
  await expect(group).toHaveAttribute('aria-expanded', 'true')
  expect(await group.boundingBox()).toEqual(place)
  await group.click()

  await menu.getByRole('button', { name: 'Quick Actions' }).click()
  await expect(menu.getByRole('link', { name: 'Commands' })).toBeInViewport()
})

test('on a laptop that enlarges pages four times, nothing pinned covers a page or a dialog', async ({
  page,
  openAs,
}) => {
  await page.setViewportSize({ width: 320, height: 180 })
  await openAs('Trader', '/trades/open')
  await page
    .getByRole('button', { name: /^Close Trade / })
    .first()
    .click()
  await expect(page.getByRole('banner').first()).not.toBeInViewport()
  const dialog = page.getByRole('dialog')
  for (const part of [dialog.getByText('Current P&L'), dialog.getByLabel('Answer')]) {
    await part.scrollIntoViewIfNeeded()
    await expect(part).toBeInViewport({ ratio: 1 })
  }
})

test('a keyboard gets past the menu with its first two keys, and out of a dialog with one', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/backtest')
  const start = page.getByRole('button', { name: 'New backtest' })
  await expect(start).toBeEnabled()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: 'Skip to content' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('main')).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('main').locator(':focus')).toBeVisible()

  await start.click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeVisible()
  await page.mouse.click(5, 5)
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
})

test('a page that opens is read out by its title, and the Tab key goes on in it or in the menu', async ({
  page,
  openAs,
  service,
}) => {
  const devtools = await page.context().newCDPSession(page)
  const said = async () => {
    const { nodes } = await devtools.send('Accessibility.getFullAXTree')
    const region = nodes.find(({ role }) => role?.value === 'status')
    return nodes.find(({ parentId }) => parentId === region?.nodeId)?.name?.value as unknown
  }
  const id = service.world.botsOf(11)[0]?.id
  await openAs('Trader', '/bots')
  await page.getByRole('main').locator(`a[href="/bots/${id}"]`).first().press('Enter')
  await expect(page.getByRole('main')).toBeFocused()
  await expect.poll(said).toBe(`Bot #${id}`)
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('main').locator(':focus')).toBeVisible()

  const entry = page.getByRole('navigation', { name: 'Pages' }).getByRole('link', { name: /^Trades/ })
  await entry.press('Enter')
  await expect.poll(said).toBe('Trades - Trade List')
  await expect(entry).toBeFocused()
})

test('an administrator acts as a user and comes back', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/users')
  const header = page.locator('header.q-header')
  const bots = page.getByRole('navigation', { name: 'Pages' }).getByRole('link', { name: /^Bots/ })
  await expect(header).toContainText('Arjun Menon')

  await page.evaluate(async () => {
    const answer = await fetch('/api/v1/admin', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${localStorage.getItem('auth_token')}` },
      body: JSON.stringify({ method: 'impersonateUser', data: { userId: 11 } }),
    })
    const { data } = (await answer.json()) as { data: { token: string; user: unknown; impersonating: unknown } }
    const client = document.getElementById('app')?.__vue_app__?.config.globalProperties
    client?.$pinia._s.get('authStore')?.storeToken(data.token, data.user, data.impersonating)
  })
  await expect(header).toContainText('Meera Kulkarni')
  await expect(bots).toHaveText(/9$/)

  await page.getByRole('button', { name: 'Exit Impersonation' }).click()
  await page.getByRole('button', { name: 'Return to Admin' }).click()
  await expect(page.getByText('Returned to admin account')).toBeVisible()
  await expect(page).toHaveURL('/admin/users')
  await expect(header).toContainText('Arjun Menon')
  await expect(page.getByRole('button', { name: 'Admin', exact: true })).toHaveAttribute('aria-pressed', 'true')
})

test('the bell counts a notification as it arrives, and those that a broken line has lost', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const joined = hearsNotifications(page, 11)
  await openAs('Trader', '/faq')
  await joined
  const bell = page.getByRole('link', { name: /^Notifications/ })
  await expect(bell).toHaveAccessibleName('Notifications, 2 unread')

  notify(service.world, 11, { title: 'Target reached', message: 'Your bot took its profit.', channel_type: 'bot' })
  await expect(bell).toHaveAccessibleName('Notifications, 3 unread')

  service.dropConnections()
  notify(service.world, 11, { title: 'Stopped', message: 'Your bot took its loss.', channel_type: 'bot' })
  await expect(bell).toHaveAccessibleName('Notifications, 4 unread')
  // The browser logs the broken line.
  problems.length = 0

  // A notice may slide over the bell between a mouse's press and release.
  await bell.press('Enter')
  await expect(page).toHaveURL('/notifications')
})

test('another record builds its screen anew, another query or the same chat does not', async ({
  page,
  openAs,
  service,
}) => {
  const [one, other] = service.world.botsOf(11)
  const chat = service.world.conversations.find(({ userId }) => userId === 11)
  await openAs('Trader', `/bots/${one?.id}`)
  const screen = page.getByRole('main')
  const stays = async (path: string) => {
    await screen.evaluate((main) => (main.dataset.seen = 'yes'))
    await page.evaluate(
      (to) => document.getElementById('app')?.__vue_app__?.config.globalProperties.$router.push(to),
      path,
    )
    await expect(page).toHaveURL(path)
    return (await screen.getAttribute('data-seen')) === 'yes'
  }
  expect(await stays(`/bots/${one?.id}?tab=logs`)).toBe(true)
  await expect(page).toHaveTitle(`Bot #${one?.id}`)
  expect(await stays(`/bots/${other?.id}`)).toBe(false)
  await expect(page).toHaveTitle(`Bot #${other?.id}`)
  expect(await stays('/support')).toBe(false)
  expect(await stays(`/support/${chat?.id}`)).toBe(true)
})

test('the menu follows what the user changes on any screen', async ({ page, openAs }) => {
  await openAs('Trader', '/bots')
  const bots = page.getByRole('navigation', { name: 'Pages' }).getByRole('link', { name: /^Bots/ })
  await expect(bots).toHaveText(/9$/)
  await page.getByRole('button', { name: 'Bot options' }).first().click()
  await page.getByText('Duplicate Bot').click()
  await expect(page.getByLabel('New bot name')).toBeFocused()
  await page.getByRole('dialog').getByRole('button', { name: 'Duplicate Bot' }).click()
  await expect(page).toHaveURL(/\/bots\/\d+/)
  await expect(bots).toHaveText(/10$/)
})

test('after a long sleep a screen begins anew with the choices made on it, but not while somebody writes there', async ({
  page,
  openAs,
  settled,
}) => {
  await page.clock.install()
  const former = page.locator('[data-former]')
  const sleep = async () => {
    await settled()
    await page.locator('.page').evaluate((screen) => screen.setAttribute('data-former', ''))
    await page.clock.fastForward('01:00:00')
    await page.clock.runFor(10_000)
  }
  await openAs('New trader', '/investment-plans')
  await page.getByRole('link', { name: 'Bank Swing Pool' }).click()
  await page.getByRole('button', { name: 'One seat more' }).click()
  await sleep()
  await expect(former).toHaveCount(0)
  await expect(page.getByRole('group', { name: 'Number of seats' }).getByRole('status')).toHaveText('2')

  await visit(page, '/profile')
  const name = page.getByLabel('Full Name')
  await name.fill('Asha the Second')
  await sleep()
  await expect(former).toHaveCount(1)
  await page.getByRole('button', { name: 'Save' }).first().click()
  await expect(page.getByText('Profile updated successfully')).toBeVisible()
  await page.clock.runFor(10_000)
  await expect(former).toHaveCount(0)
  await expect(name).toHaveValue('Asha the Second')
})

test('the Tab key goes on beside a removed filter, and past a date that was emptied', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Trader', '/bots')
  await page.getByRole('button', { name: 'Remove Today' }).press('Enter')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: 'FILTERS' })).toBeFocused()

  await visit(page, '/bots/report-snapshots')
  const from = page.getByLabel('Date From')
  await from.fill('2026-03-02')
  await settled()
  await from.focus()
  for (const key of ['Backspace', 'ArrowRight', 'Backspace', 'ArrowRight', 'Backspace']) await page.keyboard.press(key)
  for (let part = 0; part < 2; part++) await page.keyboard.press('Tab')
  await expect(page.getByLabel('Date To')).toBeFocused()
})

test('on paper, nothing lies over a screen and none of its parts hides rows', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/trade-dashboard')
  const table = page.getByRole('region', { name: 'Recent Trades' }).last()
  await expect(table.getByRole('row').nth(20)).toBeAttached()
  await page.emulateMedia({ media: 'print' })
  await expect(page.getByRole('banner')).toBeHidden()
  await expect(page.getByRole('navigation', { name: 'Pages' })).toBeHidden()
  const cut = await page
    .getByRole('main')
    .getByRole('region')
    .evaluateAll((boxes) =>
      boxes.filter((box) => getComputedStyle(box).overflow !== 'visible').map((box) => box.ariaLabel),
    )
  expect(cut).toEqual([])
})
