import { expect, test } from './fixtures'

test('what the bot saw opens below its step, which stays under the finger', async ({ page, openAs, service }) => {
  const closed = service.world.positionsOf(11).find(({ closedAt }) => closedAt !== null)
  await openAs('Trader', `/trades/${closed?.id}`)
  const steps = page.getByRole('main').getByRole('listitem').getByRole('button')
  const last = steps.filter({ has: page.getByText('Close', { exact: true }) })
  const details = page.getByRole('region', { name: 'Log Analysis' })
  await expect(details).toBeVisible()

  await steps.first().click()
  await expect(details.getByText('Options Tavrin Analysis')).toBeVisible()
  await last.scrollIntoViewIfNeeded()
  const before = await last.boundingBox()
  await last.click()
  await expect(details.getByText('Close conditions')).toBeVisible()
  expect((await last.boundingBox())?.y).toBeCloseTo(before?.y ?? 0, 0)
})
