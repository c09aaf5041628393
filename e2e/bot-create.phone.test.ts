import { expect, test } from './fixtures'

test('on a phone a bot is created with the way back always in sight', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots/create')
  await page.getByLabel('Bot name').fill('Pocket bot')
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByLabel('Total capital')).toHaveAttribute('inputmode', 'decimal')
  await page.getByLabel('Open trades at once').scrollIntoViewIfNeeded()
  await expect(page.getByRole('tab', { name: 'Basics' })).toBeInViewport()
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Create Bot' }).click()
  await expect(page).toHaveURL(/\/bots\/\d+$/)
  expect(service.world.bots.some(({ name }) => name === 'Pocket bot')).toBe(true)
})
