import { expect, test } from './fixtures'

test('a new day begins for who reads, and waits for who writes', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Trader', '/profile')
  const name = page.getByLabel('Full Name')
  await expect(name).not.toHaveValue('')
  await settled()
  const isSame = () => page.evaluate(() => document.querySelector('main')?.hasAttribute('data-yesterday'))
  await page.evaluate(() => document.querySelector('main')?.setAttribute('data-yesterday', ''))

  await name.fill('Half a na')
  await page.clock.fastForward('01:00:00')
  await page.clock.runFor(10_000)
  await name.press('End')
  await page.keyboard.type('me')
  await expect(name).toHaveValue('Half a name')
  expect(await isSame()).toBe(true)

  await name.fill('')
  await name.blur()
  await page.clock.runFor(10_000)
  expect(await isSame()).toBe(false)
})

test('what was chosen stays chosen after a sleep, and on the next day', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Trader', '/reports/daily-pnl')
  const bot = page.getByRole('combobox', { name: 'Bot' })
  await bot.click()
  await page.getByRole('option', { name: 'Bank Swing' }).click()
  await page.getByRole('button', { name: 'TODAY' }).click()
  for (const gap of ['00:06:00', '24:00:00']) {
    await settled()
    const asked = page.waitForRequest(/\/reports\/daily-pnl\?/)
    await page.clock.fastForward(gap)
    await page.clock.runFor(6000)
    expect((await asked).url()).toMatch(/botId=\d+&dateFor=today/)
    await expect(page.locator('label').filter({ has: bot })).toContainText('Bank Swing')
  }
})
