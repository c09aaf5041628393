import { notify } from '../local-service/world/notices'
import { holdAnswersTo } from './answers'
import { expect, hearsNotifications, test } from './fixtures'
import { installBackButton, pressBackButton } from './moves'

test('a phone reaches every screen by the bottom bar and the menu', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const bar = page.getByRole('navigation', { name: 'Primary' })
  await bar.getByRole('button', { name: /^Trades, \d+ today/ }).tap()
  await expect(page).toHaveURL('/trades')
  await expect(bar.getByRole('button', { name: /^Trades/ })).toHaveAttribute('aria-current', 'page')

  await bar.getByRole('button', { name: 'Open menu' }).tap()
  const menu = page.getByRole('navigation', { name: 'Pages' })
  await menu.getByRole('button', { name: 'Account' }).tap()
  await menu.getByRole('link', { name: 'Profile' }).tap()
  await expect(page).toHaveURL('/profile')
  await expect(menu).not.toBeInViewport()
})

test('a floating button moves out of the way, and a press opens its screen', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const chat = page.getByRole('button', { name: /^Chat/ })
  const box = await chat.boundingBox()
  if (!box) throw new Error('The button is not shown')
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2)
  await page.mouse.down()
  await page.mouse.move(60, 300, { steps: 4 })
  await expect(chat).toHaveCSS('width', '72px')
  await page.mouse.up()
  await expect(page).toHaveURL('/faq')
  await page.mouse.move(200, 300)
  await expect(chat).toHaveCSS('left', '0px')

  // An open keyboard leaves less room for a while.
  const top = await chat.evaluate((button) => button.style.top)
  await page.setViewportSize({ width: 390, height: 330 })
  await expect(chat).not.toHaveCSS('top', top)
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(chat).toHaveCSS('top', top)

  await page.reload()
  await expect(chat).toHaveCSS('left', '0px')
  await chat.tap()
  await expect(page).toHaveURL('/support')
})

test('the menu takes the focus, keeps it, and closes when the shown page is chosen', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const opener = page.getByRole('button', { name: 'Menu', exact: true })
  const menu = page.locator('.q-drawer')
  const isInMenu = () => menu.evaluate((drawer) => drawer.contains(document.activeElement))
  await opener.press('Enter')
  await expect.poll(isInMenu).toBe(true)
  await page.keyboard.press('Shift+Tab')
  await expect(menu.getByRole('button', { name: 'Log out' })).toBeFocused()
  await page.keyboard.press('Tab')
  expect(await isInMenu()).toBe(true)
  await page.keyboard.press('Escape')
  await expect(opener).toBeFocused()

  await opener.tap()
  await menu.getByRole('link', { name: 'FAQ' }).tap()
  await expect(menu).not.toBeInViewport()
  await expect(page).toHaveURL('/faq')
})

test('the menu opens again where it was left, though the group of the shown page is closed', async ({
  page,
  openAs,
}) => {
  await page.setViewportSize({ width: 390, height: 480 })
  await openAs('Trader', '/trades/open')
  const opener = page.getByRole('button', { name: 'Menu', exact: true })
  const menu = page.getByRole('navigation', { name: 'Pages' })
  await opener.tap()
  await menu.getByRole('button', { name: 'Account' }).tap()
  await menu.getByRole('button', { name: 'Trading' }).press('Enter')
  const left = menu.getByRole('link', { name: 'Profile' })
  await left.scrollIntoViewIfNeeded()
  const place = await menu.evaluate((box) => box.scrollTop)
  expect(place).toBeGreaterThan(0)
  await page.keyboard.press('Escape')
  await expect(left).not.toBeInViewport()
  await opener.tap()
  await expect(left).toBeInViewport()
  expect(await menu.evaluate((box) => box.scrollTop)).toBe(place)
})

test('a tablet that is turned while its menu is open still scrolls, and searches on', async ({ page, openAs }) => {
  await page.setViewportSize({ width: 768, height: 1024 })
  await openAs('Trader', '/dashboard')
  await page.getByRole('button', { name: 'Open menu' }).tap()
  const backdrop = page.locator('.q-drawer__backdrop')
  await expect(backdrop).toBeVisible()
  const search = page.getByPlaceholder('Search pages...')
  await search.fill('trades')
  await page.setViewportSize({ width: 1024, height: 768 })
  await expect(backdrop).toBeHidden()
  await expect(search).toBeInViewport()
  await expect(search).toHaveValue('trades')
  const scroll = () =>
    page.evaluate(() => {
      scrollTo(0, 300)
      return scrollY
    })
  await expect.poll(scroll).toBe(300)
})

test('a field whose user has put the keyboard away does not bring it up again', async ({ page, openAs }) => {
  await openAs('Trader', '/trading/live')
  await page.getByRole('button', { name: 'Configuration' }).tap()
  const budget = page.getByLabel('Script Budget')
  await expect(budget).toBeEnabled()
  await budget.tap()
  await budget.blur()
  // Any control that changes lets the frame look for a lost focus.
  await page.getByRole('button', { name: 'Refresh Scripts' }).evaluate((button) => button.toggleAttribute('disabled'))
  await expect(budget).not.toBeFocused()
})

test('Back closes the checklist, and a step that begins late does not move a user who has closed it', async ({
  page,
  openAs,
}) => {
  await installBackButton(page)
  await openAs('New user', '/faq')
  const open = page.getByRole('button', { name: 'Getting Started' })
  const checklist = page.getByRole('dialog', { name: 'Welcome to Orvix Bot' })
  for (const goBack of [() => page.goBack(), () => pressBackButton(page)]) {
    await open.tap()
    await expect(checklist).toContainText('1/4')
    await goBack()
    await expect(checklist).toBeHidden()
    await expect(page).toHaveURL('/faq')
  }

  await open.tap()
  const begin = checklist.getByRole('button', { name: /^Continue/ })
  await expect(begin).toBeVisible()
  const release = await holdAnswersTo(page, 'markStepInitiated')
  const begun = page.waitForResponse((answer) => answer.request().postData()?.includes('markStepInitiated') ?? false)
  await begin.tap()
  await checklist.getByRole('button', { name: 'Close' }).tap()
  release()
  await begun
  await expect(checklist).toBeHidden()
  await expect(page).toHaveURL('/faq')

  await open.tap()
  await begin.tap()
  await expect(page).toHaveURL(/^[^?]+\/account\/broker-selection/)
  await page.goBack()
  await expect(page).toHaveURL('/faq')
})

test("Android's Back button closes the menu on the app's first page, and leaves the app only then", async ({
  page,
  openAs,
}) => {
  await installBackButton(page)
  await openAs('Trader', '/faq')
  const exits: string[] = []
  page.on('console', (message) => {
    if (message.text() === 'The app is left') exits.push(page.url())
  })
  await page.getByRole('button', { name: 'Open menu' }).tap()
  const logOut = page.getByRole('complementary').getByRole('button', { name: 'Log out' })
  await expect(logOut).toBeInViewport()
  await pressBackButton(page, { canGoBack: false })
  await expect(logOut).not.toBeInViewport()
  expect(exits).toEqual([])
  await pressBackButton(page, { canGoBack: false })
  await expect.poll(() => exits).toHaveLength(1)
})

test('many notifications leave most of the screen of a phone free, and can be dismissed', async ({
  page,
  openAs,
  service,
}) => {
  const joined = hearsNotifications(page, 11)
  await openAs('Trader', '/faq')
  await joined
  for (const channel_type of ['bot', 'announcement', 'trade', 'announcement', 'market'] as const) {
    notify(service.world, 11, { title: 'Tonight', message: 'The service rests. '.repeat(20), channel_type })
  }
  const notices = page.getByRole('alert')
  await expect(notices).toContainText([/2$/, /3$/])
  const heights = await notices.evaluateAll((all) => all.map((notice) => notice.getBoundingClientRect().height))
  expect(heights.reduce((sum, height) => sum + height)).toBeLessThan(844 / 3)
  for (const left of [1, 0]) {
    await notices.first().getByRole('button', { name: 'Dismiss' }).tap()
    await expect(notices).toHaveCount(left)
  }
})

test("in the phone app, the menu leaves the phone's own bar free, and no more", async ({ page, context, openAs }) => {
  await openAs('Trader', '/faq')
  const phone = await context.newCDPSession(page)
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: 40 } })
  // The kit's mark for the phone app.
  await page.evaluate(() => document.body.classList.add('q-safe-area-padding'))
  await page.getByRole('button', { name: 'Open menu' }).tap()
  const logo = page.getByRole('complementary').getByRole('img', { name: 'Orvix Bot' })
  await expect(logo).toBeInViewport()
  const top = (await logo.boundingBox())?.y
  expect(top).toBeGreaterThan(40)
  expect(top).toBeLessThan(70)
})

test('an older Safari, as on an iPhone 7, can read the conditions of the phone’s layout', async ({ page, openAs }) => {
  await openAs('Trader', '/dashboard')
  const conditions = await page.evaluate(() => {
    const rules = [...document.styleSheets].flatMap(({ cssRules }) => [...cssRules])
    return rules.flatMap(({ cssText }) => cssText.match(/@media [^{]+(?= \{)/g) ?? [])
  })
  expect(conditions).toContain('@media (max-width: 599.98px)')
  expect(conditions.filter((condition) => /not \(|[<>]/.test(condition))).toEqual([])
})
