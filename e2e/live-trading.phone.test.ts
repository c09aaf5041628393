import { loseAnswersTo } from './answers'
import { expect, test } from './fixtures'
import { tapTwice } from './moves'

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

test('two quick taps on a contract send no order, and two on the order send one', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  await openAs('Trader', '/trading/live')
  const opened = () => [...service.world.positions.values()].filter(({ isManual }) => isManual).length
  const contract = page.getByRole('button', { name: /^NIFTY \d+ CE.*Strike/ }).first()
  const dialog = page.getByRole('dialog', { name: 'Confirm Trade' })
  await expect(contract).toBeVisible()
  await settled()
  await tapTwice(page, contract)
  await expect(dialog.getByRole('button', { name: 'Confirm' })).toBeEnabled()
  await settled()
  expect(opened()).toBe(0)

  await tapTwice(page, dialog.getByRole('button', { name: 'Confirm' }))
  await expect(page.getByText('Trade opened successfully')).toBeVisible()
  await settled()
  await expect(dialog).toHaveCount(0)
  expect(opened()).toBe(1)
  // The browser logs a tap on a busy button, since the kit tries to stop the event.
  problems.length = 0
})

test('says in sight that a closing without an answer has closed the trade', async ({ page, openAs, problems }) => {
  // What the bars of a phone's browser leave of the screen.
  await page.setViewportSize({ width: 390, height: 664 })
  await openAs('Trader', '/trading/live')
  await page
    .getByRole('button', { name: /^NIFTY \d+ CE.*Strike/ })
    .first()
    .click()
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
  await page.getByRole('button', { name: /Invested/ }).click()

  const closings = await loseAnswersTo(page, 'closeTrade')
  const dialog = page.getByRole('dialog', { name: 'Close Trade' })
  const button = dialog.getByRole('button', { name: 'Close Trade' })
  await button.click()
  await expect(dialog.getByText('This trade is no longer open.')).toBeInViewport({ ratio: 1 })
  await expect(dialog.getByRole('alert')).toHaveCount(1)
  await expect(button).toBeDisabled()
  expect(closings.sent).toBe(1)
  problems.length = 0
})
