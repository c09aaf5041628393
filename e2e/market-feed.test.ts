import { expect, test } from './fixtures'

test('an administrator stops the feed, finds what that brings down, and starts it again', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const feedOn = async (path: string) => {
    await page.goto(path)
    return page.getByRole('main').getByRole('listitem').filter({ hasText: 'Market Feed' }).first()
  }
  await openAs('Administrator', '/admin/market-feed-manager')
  await page.getByRole('button', { name: 'Stop', exact: true }).click()
  await expect(page.getByText(/STOPPED/)).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'Stop' })).toContainText('just now')
  for (const path of ['/admin/service-status', '/admin/service-analytics', '/service-status'])
    await expect(await feedOn(path)).toContainText('Offline')

  const status = '/v1/admin/market-feed-manager/status'
  service.behave({ fail: { [status]: { status: 503, body: { message: 'Down for a moment' } } } })
  await page.goto('/admin/market-feed-manager')
  await expect(page.getByRole('alert')).toContainText('Down for a moment')
  service.behave()
  await page.getByRole('button', { name: 'Retry' }).click()
  await page.getByRole('button', { name: 'Start', exact: true }).click()
  await expect(page.getByText(/RUNNING/)).toBeVisible()
  await expect(await feedOn('/admin/service-status')).toContainText('Online')
  problems.length = 0
})
