import { expect, test } from './fixtures'

test('a session lasts over a reload, until the service ends it', async ({ page, openAs, service, problems }) => {
  await openAs('Trader', '/bots?page=2')
  await expect(page).toHaveURL(/\/bots/)
  await page.reload()
  await expect(page).toHaveURL(/\/bots/)

  service.sessions.revokeAll(11)
  await page.goto('/trades?x=1')
  await expect(page).toHaveURL('/login?redirect=/trades?x=1')
  problems.length = 0
})
