import { expect, test } from './fixtures'

test('staff try an order, and find it in the history when no answer came', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/order-manager-playground')
  await page.getByRole('combobox', { name: 'Select Instrument' }).fill('bank nifty')
  await page.getByRole('option', { name: /CE/ }).first().click()
  const place = page.getByRole('button', { name: 'Place Order' })
  await place.click()
  await expect(page.getByRole('status').filter({ hasText: 'Order Placed' })).toContainText('Proxy (om-main')
  const history = page.getByRole('region', { name: 'Order History' })
  await expect(history.getByRole('row')).toHaveCount(2)

  // The order arrives, its answer doesn't.
  await page.route('**/execute', async (route) => {
    await route.fetch()
    await route.abort()
  })
  // By keyboard it is no second half of a double click, however soon.
  await place.press('Enter')
  await expect(page.getByText('this may have been done all the same').first()).toBeVisible()
  await expect(history.getByRole('row')).toHaveCount(3)
  expect(service.world.playgrounds.attempts).toHaveLength(2)
  expect(problems.splice(0).length).toBeGreaterThan(0)
})
