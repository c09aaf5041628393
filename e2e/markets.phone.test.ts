import { expect, test } from './fixtures'

test('the contracts come into view once their filters have gone, and stay chosen for who comes back to them', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/market/nifty_50')
  const contracts = page.getByRole('region', { name: 'Contracts' })
  await page.getByRole('button', { name: /^FILTERS/ }).tap()
  const sheet = page.getByRole('dialog', { name: 'Filters' })
  await sheet.getByRole('combobox', { name: 'Type' }).tap()
  await page.getByRole('option', { name: 'PE' }).tap()
  await sheet.getByRole('button', { name: 'CLOSE' }).tap()
  const first = contracts.getByRole('link').first()
  await expect(first).toBeInViewport()
  await expect(first).toContainText('PE')

  const former = await first.innerText()
  await contracts.getByRole('button', { name: 'Next page' }).tap()
  await expect(first).not.toHaveText(former)
  const name = await first.innerText()
  await first.tap()
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible()
  await page.getByRole('button', { name: 'Back' }).tap()
  await expect(first).toHaveText(name)
})
