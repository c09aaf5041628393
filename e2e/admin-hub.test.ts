import { expect, test } from './fixtures'

test('staff follow a loss from the hub to the bot and to its owner', async ({ page, openAs, settled }) => {
  await openAs('Administrator', '/admin')
  await page.getByRole('navigation', { name: 'Dashboard navigation' }).getByRole('link', { name: 'Bots' }).click()
  const worst = page.locator('section', { has: page.getByRole('heading', { name: 'Worst Performers' }) })
  await worst.getByRole('button', { name: 'All' }).click()
  await settled()
  const first = worst.getByRole('listitem').first()
  const bot = first.getByRole('link')
  const name = await bot.innerText()
  const address = (await bot.getAttribute('href')) ?? ''
  await bot.click()
  await expect(page).toHaveURL(address)
  await expect(page.getByRole('heading', { name })).toBeVisible()

  await page.goBack()
  const impersonate = first.getByRole('button', { name: /^Impersonate / })
  const owner = ((await impersonate.getAttribute('aria-label')) ?? '').replace('Impersonate ', '')
  await impersonate.click()
  await expect(page.getByText(`Login as ${owner}?`)).toBeVisible()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText(`Logged in as ${owner}`)).toBeVisible()
  await expect(page).toHaveURL('/dashboard')
})
