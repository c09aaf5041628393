import { expect, test } from './fixtures'
import { visit } from './moves'

test("the filters' sheet stays while their address changes, until it is closed, with the phone's own button too", async ({
  page,
  openAs,
}) => {
  // The phone app's bridge tells listeners when the phone's Back button is pressed.
  await page.addInitScript(() => {
    const addListener = (event: string, listener: () => void) => window.addEventListener(event, listener)
    Object.assign(window, { Capacitor: { isNativePlatform: () => false, Plugins: { App: { addListener } } } })
  })
  await openAs('Administrator', '/admin/bots')
  const toggle = page.getByRole('button', { name: 'Toggle Filters' })
  const sheet = page.getByRole('dialog', { name: 'Filters' })
  await toggle.tap()
  await sheet.getByRole('textbox').first().pressSequentially('Two')
  await expect(page).toHaveURL(/=Two/)
  await page.keyboard.type(' Index')
  await expect(page).toHaveURL(/=Two.Index/)
  await sheet.getByRole('button', { name: 'CLOSE', exact: true }).tap()
  await expect(sheet).toBeHidden()

  await toggle.tap()
  await expect(sheet).toBeVisible()
  await page.evaluate(() => window.dispatchEvent(new Event('backButton')))
  await expect(sheet).toBeHidden()
  await toggle.tap()
  await expect(sheet).toBeVisible()
  await visit(page, '/faq')
  await expect(sheet).toBeHidden()
})
