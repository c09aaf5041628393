import { expect, test } from './fixtures'

test('on a phone a bot is created with the way back always in sight', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots')
  await page.getByRole('link', { name: 'NEW' }).tap()
  await page.getByLabel('Bot name').fill('Pocket bot')
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByLabel('Total capital')).toHaveAttribute('inputmode', 'decimal')

  // The browser scrolls the next field above the bar, not behind it.
  await page.getByLabel('Stop loss at').press('Tab')
  const field = await page.getByLabel('Max slippage').boundingBox()
  const bar = await page.getByRole('navigation', { name: 'Primary' }).boundingBox()
  if (!field || !bar) throw new Error('The field or the bar is not shown')
  expect(field.y + field.height).toBeLessThanOrEqual(bar.y)

  await page.getByLabel('Open trades at once').scrollIntoViewIfNeeded()
  await expect(page.getByRole('tab', { name: 'Basics' })).toBeInViewport()
  // By key, since two clicks as fast as these would count as a double click.
  await page.getByRole('button', { name: 'Continue' }).press('Enter')
  await expect(page.getByRole('tab', { name: 'Safety & Launch', selected: true })).toBeVisible()
  await page.getByRole('button', { name: 'Create Bot' }).press('Enter')
  await expect(page).toHaveURL(/\/bots\/\d+$/)
  expect(service.world.bots.some(({ name }) => name === 'Pocket bot')).toBe(true)
  await page.goBack()
  await expect(page).toHaveURL('/bots')
})
