import { expect, test } from './fixtures'

test('a phone reaches every screen by the bottom bar and the menu', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const bar = page.getByRole('navigation', { name: 'Primary' })
  await bar.getByRole('button', { name: /^Trades, \d+ today/ }).tap()
  await expect(page).toHaveURL('/trades')
  await expect(bar.getByRole('button', { name: /^Trades/ })).toHaveAttribute('aria-current', 'page')

  await bar.getByRole('button', { name: 'Open menu' }).tap()
  const menu = page.getByRole('navigation', { name: 'Pages' })
  await menu.getByRole('button', { name: 'Account' }).tap()
  await menu.getByRole('link', { name: 'Profile' }).tap()
  await expect(page).toHaveURL('/profile')
  await expect(menu).not.toBeInViewport()
})

test('a floating button moves out of the way, and a press opens its screen', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const chat = page.getByRole('button', { name: /^Chat/ })
  const box = await chat.boundingBox()
  if (!box) throw new Error('The button is not shown')
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2)
  await page.mouse.down()
  await page.mouse.move(60, 300, { steps: 4 })
  await expect(chat).toHaveCSS('width', '72px')
  await page.mouse.up()
  await expect(page).toHaveURL('/faq')
  await page.mouse.move(200, 300)
  await expect(chat).toHaveCSS('left', '0px')

  await page.reload()
  await expect(chat).toHaveCSS('left', '0px')
  await chat.tap()
  await expect(page).toHaveURL('/support')
})
