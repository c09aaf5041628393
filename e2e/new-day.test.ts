import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'

test('a screen begins anew with a new day, but waits while somebody writes there', async ({
  page,
  openAs,
  settled,
}) => {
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

test('the choices of a report stay after a sleep, and on the next day', async ({ page, openAs, settled }) => {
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

test('after a sleep a report still names the chosen user above its figures', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Administrator', '/admin/reports/brenlo-dashboard')
  await settled()
  await page.getByRole('combobox', { name: 'User' }).fill('asha')
  await page.clock.runFor(1000)
  await page.getByRole('option').first().click()
  const line = page.getByText(/^Mode: Overall • Asha \S+ • All Bots$/)
  await expect(line).toBeVisible()
  await settled()
  await page.clock.fastForward('01:00:00')
  await page.clock.runFor(10_000)
  await expect(line).toBeVisible()
})

test('after a sleep the page comes back to where somebody was reading, unless they have scrolled by then', async ({
  page,
  openAs,
  settled,
}) => {
  await page.clock.install()
  // Without a line: one that comes back would ask for notifications just before the test moves the clock.
  await page.routeWebSocket(/\/app\//, () => undefined)
  await openAs('Trader', '/trades')
  await settled()
  const place = () => page.evaluate(() => Math.round(window.scrollY))
  const sleep = async () => {
    const release = await holdAnswersTo(page, 'tradeList')
    const asked = page.waitForRequest((request) => Boolean(request.postData()?.includes('"tradeList"')))
    await page.clock.fastForward('00:06:00')
    await page.clock.runFor(6000)
    await asked
    await expect.poll(place).toBeLessThan(600)
    return release
  }
  await page.mouse.move(700, 400)
  // On a busy machine the wheel may turn before the list is long enough.
  await expect(async () => {
    await page.mouse.wheel(0, 600 - (await place()))
    await expect.poll(place, { timeout: 2000 }).toBe(600)
  }).toPass()

  const showTrades = await sleep()
  showTrades()
  await expect.poll(place).toBe(600)
  await settled()

  const showLater = await sleep()
  await page.mouse.wheel(0, -10)
  showLater()
  await settled()
  await page.clock.runFor(5000)
  expect(await place()).toBeLessThan(600)
})

test('a checkout that begins after a sleep goes on although the screen is due to begin anew', async ({
  page,
  openAs,
  settled,
}) => {
  await page.clock.install()
  await openAs('New user', '/account/plan-upgrade')
  await settled()
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.clock.fastForward('01:00:00')
  const start = await holdAnswersTo(page, 'startPlanCheckout')
  const asked = page.waitForRequest((request) => Boolean(request.postData()?.includes('startPlanCheckout')))
  await page.getByRole('button', { name: 'Card / UPI — ₹ INR' }).click()
  await asked
  await page.clock.runFor(10_000)
  start()
  await expect(page.getByRole('dialog', { name: 'Pay with card' })).toBeVisible()
})
