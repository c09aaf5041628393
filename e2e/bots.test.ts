import type { Page } from '@playwright/test'
import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'

const card = (page: Page, name: string | RegExp) =>
  page.getByRole('article').filter({ has: page.getByRole('link', { name }) })

/** Presses a switch, says yes to its question and waits for the notice. */
async function press(page: Page, bot: string, label: string, question: string, done: string): Promise<void> {
  await card(page, bot).getByRole('button', { name: label }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText(question)
  await dialog.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText(done)).toBeVisible()
}

test('finds an idle bot by its filter, sends it live and back, and switches it on', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Trader', '/bots')
  const idle = service.world.botsOf(11).find(({ name }) => name === 'Quiet Range')
  await page.getByRole('button', { name: /^FILTERS/ }).click()
  await page.getByRole('combobox', { name: 'STATUS' }).click()
  await page.getByRole('option', { name: 'Inactive' }).click()
  await page.getByRole('button', { name: 'Close filters' }).click()
  await expect(page.getByRole('article')).toHaveCount(2)

  await press(page, 'Quiet Range', 'TO LIVE', 'SWITCH TO LIVE MODE for "Quiet Range"?', 'Bot switched to live')
  expect(idle?.isLive).toBe(true)
  await expect(card(page, 'Quiet Range').getByRole('img', { name: 'Live Trading' })).toBeVisible()
  await press(page, 'Quiet Range', 'TO PAPER', 'SWITCH TO PAPER TRADING MODE', 'Bot switched to paper trading')
  expect(idle?.isLive).toBe(false)
  await press(page, 'Quiet Range', 'ACTIVATE', 'ACTIVATE bot "Quiet Range"?', 'Bot activated successfully')
  expect(idle?.status).toBe(true)

  await expect(page.getByRole('article')).toHaveCount(1)
  await page.getByRole('button', { name: 'Remove Inactive' }).click()
  await expect(card(page, 'Morning Momentum')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'A:' })).toHaveText('A:8')
  await press(page, 'Quiet Range', 'Trading', 'Enable safe mode for "Quiet Range"?', 'Safe mode enabled')
  expect(idle?.isInSafeMode).toBe(true)
})

test('shows neither a result nor a number of bots before they have loaded', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const refusal = { status: 503, body: { message: 'Not now' } }
  service.behave({ fail: { botList: refusal } })
  await openAs('Trader', '/bots')
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect(retry).toBeVisible()
  await expect(page.locator('[data-tour="bots-header"]')).not.toContainText('0')
  service.behave()
  await retry.click()
  const result = page.getByRole('listitem').filter({ hasText: 'P&L:' })
  await expect(result).toHaveText(/P&L:[+-][\d,]+$/)

  service.behave({ fail: { botList: refusal } })
  await page.getByRole('button', { name: 'Remove Today' }).click()
  await expect(retry).toBeVisible()
  await expect(result).toHaveText('P&L:—')
  service.behave()
  const release = await holdAnswersTo(page, 'botList')
  await retry.click()
  await expect(result).toHaveText('P&L:—')
  release()
  await expect(result).toHaveText(/P&L:[+-][\d,]+$/)
  problems.length = 0
})

test('shows a lowest result above zero as a profit, and a bot without a name by its number', async ({
  page,
  openAs,
}) => {
  await page.route('**/api/**', async (route) => {
    if (!route.request().postData()?.includes('"botList"')) return route.fallback()
    const response = await route.fetch()
    const text = (await response.text()).replace(/"name":"Morning Momentum"/, '"name":null')
    return route.fulfill({ response, body: text.replaceAll(/"minProfit":-?[\d.]+/g, '"minProfit":38665.25') })
  })
  await openAs('Trader', '/bots')
  const nameless = card(page, /^Bot #\d+$/)
  await expect(nameless).toContainText(/MAX LOSS.*\+₹38,665\.25/)
  await expect(nameless.getByText('+₹38,665.25')).toHaveClass(/profit/)
})

test('closes an open question together with its screen', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Bots' }).click()
  await card(page, 'Bank Swing').getByRole('button', { name: 'DEACTIVATE' }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toContainText('DEACTIVATE bot "Bank Swing"?')
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('copies a bot and opens the copy', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots')
  await card(page, 'Morning Momentum').getByRole('button', { name: 'Bot options' }).click()
  await page.getByText('Duplicate Bot').click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByLabel('New bot name')).toHaveValue('Morning Momentum (Copy)')
  await dialog.getByRole('button', { name: 'Duplicate Bot' }).click()
  await expect(page.getByText('Bot duplicated successfully')).toBeVisible()
  const copy = service.world.botsOf(11).find(({ name }) => name === 'Morning Momentum (Copy)')
  expect(copy).toMatchObject({ status: false, isLive: false })
  await expect(page).toHaveURL(`/bots/${copy?.id}`)
})

test('tells a user who has no room for another bot, and leads to other plans', async ({ page, openAs, service }) => {
  const trader = service.world.person(11)
  if (trader?.plan) trader.plan = { ...trader.plan, maxBotLimit: 9 }
  await openAs('Trader', '/bots')
  const notice = page.getByText('Bot limit reached (9/9).')
  await expect(notice).toBeVisible()
  await expect(page.getByRole('button', { name: 'NEW' })).toBeDisabled()
  await card(page, 'Bank Swing').getByRole('button', { name: 'Bot options' }).click()
  await expect(page.getByText('Bot limit reached', { exact: true })).toBeVisible()
  await page.keyboard.press('Escape')
  await notice.getByRole('link', { name: 'Upgrade plan' }).click()
  await expect(page).toHaveURL('/account/plan-upgrade')
})

test('narrows the snapshots and opens one with its bot', async ({ page, openAs }) => {
  await openAs('Trader', '/bots/report-snapshots')
  const total = page.getByText(/^Total: \d+ snapshots/)
  await expect(page.getByRole('img', { name: 'Bot Profit & Loss vs Date (Line)' })).toBeVisible()
  const all = await total.innerText()
  await page.getByRole('combobox', { name: 'Type' }).click()
  await page.getByRole('option', { name: 'Daily' }).click()
  await expect(total).not.toHaveText(all)
  await page.getByRole('button', { name: 'Clear All' }).click()
  await expect(total).toHaveText(all)

  await page.getByRole('button', { name: 'Morning Momentum' }).last().click()
  await expect(page).toHaveURL(/\/bots\/\d+\?snapshotId=\d+$/)
})

test('a chart hides a series, shows a part and opens what is clicked', async ({ page, openAs }) => {
  await openAs('Trader', '/bots/report-snapshots')
  const panel = page.locator('.charts > *').filter({ hasText: 'Date (Line)' })
  const drawing = panel.getByRole('img', { name: 'Bot Profit & Loss vs Date (Line)' })
  const picture = () => drawing.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL())
  await expect(drawing.locator('canvas')).toBeVisible()

  const all = await picture()
  const series = panel.getByRole('checkbox', { name: 'Bank Swing' })
  await series.click()
  await expect(series).not.toBeChecked()
  await expect.poll(picture).not.toBe(all)
  await series.click()

  const back = panel.getByRole('button', { name: 'Show all' })
  await expect(back).toBeDisabled()
  const place = await drawing.boundingBox()
  if (!place) throw new Error('The chart has no place')
  const middle = { x: place.x + place.width / 2, y: place.y + place.height / 2 - 20 }
  await page.mouse.move(middle.x - 40, middle.y)
  await page.mouse.down()
  await page.mouse.move(middle.x + 40, middle.y, { steps: 4 })
  await page.mouse.up()
  await expect(back).toBeEnabled()
  await back.click()
  await expect(back).toBeDisabled()

  await page.mouse.click(middle.x, middle.y)
  await expect(page).toHaveURL(/\/bots\/\d+\?snapshotId=\d+$/)
})

/** Runs in the page. Presses a place of a chart, and releases it once the chart has marked the points there. */
async function pressSlowly(chart: Element, at: { clientX: number; clientY: number }): Promise<void> {
  const canvas = chart.querySelector('canvas')
  const send = (type: string) => canvas?.dispatchEvent(new PointerEvent(type, { bubbles: true, ...at }))
  for (const type of ['pointerdown', 'mousemove', 'mousedown']) send(type)
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
  for (const type of ['pointerup', 'mouseup', 'click']) send(type)
}

test('the first tap on a chart opens the point there, however long the finger rests', async ({ page, openAs }) => {
  await openAs('Trader', '/bots/report-snapshots')
  const drawing = page.getByRole('img', { name: 'Bot Profit & Loss vs Date (Line)' })
  await expect(drawing.locator('canvas')).toBeVisible()
  const place = await drawing.boundingBox()
  if (!place) throw new Error('The chart has no place')
  await drawing.evaluate(pressSlowly, { clientX: place.x + 250, clientY: place.y + place.height / 2 - 20 })
  await expect(page).toHaveURL(/\/bots\/\d+\?snapshotId=\d+$/)
})

test('shows the figures of the period that was chosen last, be it dates or a day', async ({ page, openAs }) => {
  await openAs('Trader', '/bots')
  const result = page.getByRole('listitem').filter({ hasText: 'P&L:' })
  await expect(result).toHaveText(/P&L:[+-][\d,]+$/)
  const ofToday = (await result.textContent()) ?? ''
  await page.getByRole('button', { name: /^FILTERS/ }).click()
  await page.getByLabel('CUSTOM DATES').fill('2026-03-13')
  await page.getByLabel('to', { exact: true }).fill('2026-03-13')
  await expect(result).not.toHaveText(ofToday)
  await expect(card(page, 'Bank Swing')).toContainText('13 MAR 2026 P&L')
  await page.getByLabel('DATE RANGE').click()
  await page.getByRole('option', { name: 'Today' }).click()
  await expect(result).toHaveText(ofToday)
  await expect(page.getByLabel('CUSTOM DATES')).toHaveValue('')
})
