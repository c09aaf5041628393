import { expect, test } from './fixtures'

test('keeps every contract in its place while trades come and go', async ({ page, openAs }) => {
  await openAs('Trader', '/trading/live')
  const contract = page.getByRole('button', { name: /^NIFTY \d+ CE.*Strike/ }).first()
  await expect(page.getByText('None')).toBeVisible()
  const before = await contract.boundingBox()

  await contract.click()
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
  const held = page.getByRole('button', { name: /Invested/ })
  await expect(held).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(await contract.boundingBox()).toEqual(before)

  await held.click()
  await page.getByRole('dialog').getByRole('button', { name: 'Close Trade' }).click()
  await expect(held).toHaveCount(0)
  expect(await contract.boundingBox()).toEqual(before)
})
