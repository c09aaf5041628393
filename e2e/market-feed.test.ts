import { feedProgram } from '../local-service/world/operations/feed'
import { stopProgram } from '../local-service/world/operations/supervisor'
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
  await expect(page.getByRole('listitem').filter({ hasText: 'Stop' })).toContainText(/just now|ago/)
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

test('a change that a colleague makes meanwhile is shown and kept', async ({ page, openAs, service, problems }) => {
  const { world } = service
  const [token] = world.operations.feed.tokens
  if (!token) throw new Error('The feed has no token')
  await openAs('Administrator', '/admin/market-feed-manager')
  // The feed stops a moment before the request, so that no refresh has told of it.
  await page.route('**/market-feed-manager/stop', (route) => {
    stopProgram(world, feedProgram(world))
    return route.fallback()
  })
  await page.getByRole('button', { name: 'Stop', exact: true }).click()
  await expect(page.getByText('The feed is already stopped.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Start', exact: true })).toBeVisible()

  const row = page.getByRole('row').filter({ hasText: token.name })
  await row.getByRole('button', { name: 'Edit Token' }).click()
  const form = page.getByRole('dialog', { name: 'Edit Token' })
  await form.getByLabel('Name').fill('Renamed')
  token.isActive = !token.isActive
  const state = { name: 'Renamed', uid: token.uid, isActive: token.isActive }
  await form.getByRole('button', { name: 'Update' }).click()
  await expect(form).toBeHidden()
  expect(token).toMatchObject(state)
  expect(problems.splice(0).join()).toContain('409')
})
