import { notify } from '../local-service/world/notices'
import { holdAnswersTo } from './answers'
import { expect, hearsNotifications, test, withoutAnchoring } from './fixtures'

const notice = (title: string, message = 'Something happened.') => ({ title, message, channel_type: 'market' }) as const

test('notifications are read, opened and deleted, and the bell agrees', async ({ page, openAs }) => {
  await openAs('Trader', '/notifications')
  const bell = page.getByRole('banner').getByRole('link', { name: /^Notifications/ })
  const unread = page.getByRole('button', { name: /^Unread/ })
  const cards = page.getByRole('list', { name: 'Notifications' }).getByRole('listitem')
  await expect(bell).toHaveAccessibleName('Notifications, 2 unread')
  await expect(unread).toHaveText(/2$/)

  await page.getByRole('button', { name: 'Weekly expiry today' }).click()
  await expect(bell).toHaveAccessibleName('Notifications, 1 unread')
  await expect(unread).toHaveText(/1$/)

  const count = await cards.count()
  const expiry = cards.filter({ hasText: 'Weekly expiry today' })
  await expiry.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Notification deleted')).toBeVisible()
  await expect(cards).toHaveCount(count - 1)

  await page.getByRole('button', { name: /^Daily Reports/ }).click()
  await expect(cards).toHaveCount(1)
  await cards.getByRole('button', { name: 'Show Details' }).click()
  await expect(cards.first()).toContainText('Best Performing Bots')

  await page.getByRole('button', { name: 'Mark All Read' }).click()
  await expect(page.getByText('All notifications marked as read')).toBeVisible()
  await expect(bell).toHaveAccessibleName('Notifications')

  await page.getByRole('button', { name: /^Safe Mode/ }).click()
  await cards.first().getByRole('link', { name: 'View Bot' }).click()
  await expect(page).toHaveURL(/\/bots\/\d+$/)
})

test('“View” leads back to the newest where the list is open already', async ({ page, openAs, service, settled }) => {
  await page.setViewportSize({ width: 390, height: 600 })
  const joined = hearsNotifications(page, 11)
  await openAs('Trader', '/notifications')
  await joined
  await settled()
  const newest = page.getByRole('listitem').filter({ hasText: 'Target reached' })
  await page.getByRole('listitem').last().scrollIntoViewIfNeeded()
  notify(service.world, 11, notice('Target reached'))
  await expect(newest).not.toBeInViewport()
  await page.getByRole('button', { name: 'View', exact: true }).click()
  await expect(newest).toBeInViewport()
})

test('“View” shows a notification that the filters of the open list would hide', async ({ page, openAs, service }) => {
  const joined = hearsNotifications(page, 11)
  await openAs('Trader', '/notifications')
  await joined
  await page.getByRole('button', { name: /^Read/ }).click()
  notify(service.world, 11, notice('Target reached'))
  await page.getByRole('button', { name: 'View', exact: true }).click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Target reached' })).toBeInViewport()
})

test('the count of unread notifications is shown with the list, while the bell still asks for it', async ({
  page,
  openAs,
}) => {
  const release = await holdAnswersTo(page, '/unread-count')
  await openAs('Trader', '/notifications')
  await expect(page.getByRole('list', { name: 'Notifications' }).getByRole('listitem')).not.toHaveCount(0)
  await expect(page.getByRole('button', { name: /^Unread/ })).toHaveText(/2$/)
  release()
})

test('a link in a message marks it as read, too', async ({ page, openAs, service }) => {
  notify(service.world, 12, notice('New prices', 'See <a href="https://orvixbot.example/prices">the new prices</a>.'))
  await page.context().route('https://orvixbot.example/**', (route) => route.fulfill({ body: 'Prices' }))
  await openAs('New user', '/notifications')
  const card = page.getByRole('listitem').filter({ hasText: 'New prices' })
  await expect(card.getByLabel('Unread')).toBeVisible()
  await card.getByRole('link', { name: 'the new prices' }).click()
  await expect(card.getByLabel('Unread')).toHaveCount(0)
})

test('further pages leave nothing out, also after one was deleted and the line was broken', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  for (let place = 1; place <= 70; place++) notify(service.world, 12, notice(`Notice ${place}.`))
  await openAs('New user', '/notifications')
  const cards = page.getByRole('list', { name: 'Notifications' }).getByRole('listitem')
  await expect(cards).toHaveCount(50)
  await cards.filter({ hasText: 'Notice 70.' }).getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(cards).toHaveCount(49)

  const isAskedAgain = page.waitForResponse(/notifications\?per_page=10/)
  service.dropConnections()
  await isAskedAgain
  await expect(cards).toHaveCount(49)

  await page.getByRole('button', { name: 'Load More' }).click()
  await expect(cards).toHaveCount(69)
  await expect(page.getByRole('button', { name: 'Load More' })).toBeHidden()
  problems.length = 0
})

test('unread notifications beyond the first page are not taken for read', async ({ page, openAs, service }) => {
  service.world.notifications.length = 0
  notify(service.world, 12, notice('Long ago'))
  for (let place = 1; place <= 55; place++) notify(service.world, 12, { ...notice('Read'), is_read: true })
  await openAs('New user', '/notifications')
  await page.getByRole('button', { name: /^Unread 1$/ }).click()
  await expect(page.getByRole('heading', { name: 'None among the newest 50' })).toBeVisible()
  await page.getByRole('button', { name: 'Load More' }).click()
  await expect(page.getByRole('button', { name: 'Long ago' })).toBeVisible()
})

test('a message shows simple markup and nothing that runs', async ({ page, openAs, service, problems }) => {
  const message = [
    '<p class="x" style="color:red" onclick="alert(1)">One</p>\r\n<b>two</b>',
    '<a href="HTTPS://safe.example/" onclick="alert(1)">safe</a><a href="javascript:alert(1)">script</a><a href="/x">near</a>',
    '<img src=x onerror="alert(1)"><script>alert(2)</script><h1>Head</h1>',
  ].join('')
  notify(service.world, 12, notice('Markup', message))
  await openAs('New user', '/notifications')
  const text = page.getByText('One', { exact: true }).locator('..')
  await expect(text).toBeVisible()
  expect(await text.innerHTML()).toBe(
    [
      '<p class="x">One</p><br><b>two</b>',
      '<a href="HTTPS://safe.example/" rel="noopener noreferrer" target="_blank">safe</a>',
      '<a rel="noopener noreferrer" target="_blank">script</a><a rel="noopener noreferrer" target="_blank">near</a>',
      'alert(2)Head',
    ].join(''),
  )
  // The browser logs each script of the message that the page's policy has stopped.
  expect(problems.splice(0).every((problem) => problem.includes('Content Security Policy'))).toBe(true)
})

test('what is being read stays in its place when a notification arrives above it, in Safari too', async ({
  page,
  openAs,
  service,
}) => {
  for (let place = 1; place <= 30; place++) notify(service.world, 11, notice(`Notice ${place}.`))
  await withoutAnchoring(page)
  const heard = hearsNotifications(page, 11)
  await openAs('Trader', '/notifications')
  await heard

  const read = page.getByRole('listitem').filter({ hasText: 'Notice 15.' })
  await read.evaluate((row) => row.scrollIntoView({ block: 'center' }))
  const top = async () => (await read.boundingBox())?.y ?? 0
  const before = await top()
  notify(service.world, 11, notice('The newest'))
  await expect(page.getByRole('listitem').filter({ hasText: 'The newest' })).toBeAttached()
  await expect.poll(top).toBeCloseTo(before, -1)

  // Once it is read it moves to the end, where the page doesn't follow.
  await read.evaluate((row) => scrollBy(0, row.getBoundingClientRect().top - 80))
  const scrolled = await page.evaluate(() => scrollY)
  await read.getByRole('button', { name: 'Notice 15.' }).evaluate((button: HTMLElement) => button.click())
  await expect(read).not.toBeInViewport()
  expect(await page.evaluate(() => scrollY)).toBe(scrolled)
})
