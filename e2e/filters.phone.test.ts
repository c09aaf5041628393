import { expect, test } from './fixtures'
import { installBackButton, pressBackButton, visit } from './moves'

test("the filters' sheet stays while their address changes, until it is closed, with the phone's own button too", async ({
  page,
  openAs,
}) => {
  await installBackButton(page)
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
  await pressBackButton(page)
  await expect(sheet).toBeHidden()
  await toggle.tap()
  await expect(sheet).toBeVisible()
  await visit(page, '/faq')
  await expect(sheet).toBeHidden()
})
