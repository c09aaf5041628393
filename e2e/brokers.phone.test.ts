import { expect, test } from './fixtures'

test('the setup guide is read to its end, and leads to the connection', async ({ page, openAs }) => {
  await openAs('New trader', '/account/demate-accounts')
  await page.getByRole('button', { name: 'Broker setup guide' }).first().click()
  const guide = page.getByRole('dialog', { name: 'Broker Setup Guide' })
  const connect = guide.getByRole('button', { name: 'Connect Upstox' })
  await expect(connect).toBeInViewport({ ratio: 1 })
  const last = guide.getByRole('link', { name: 'Vote on Broker Survey' })
  await expect(last).not.toBeInViewport()
  await guide.getByRole('tabpanel').hover()
  await page.mouse.wheel(0, 10_000)
  await expect(last).toBeInViewport()
  await connect.click()
  await expect(page.getByRole('dialog', { name: 'Connect Broker Account' })).toBeVisible()
})
