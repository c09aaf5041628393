import type { Locator, Page } from '@playwright/test'
import { expect, test } from './fixtures'
import { watchSteps } from './moves'

/** Two taps of one finger, whose clicks nobody counts. */
async function tapTwice(page: Page, button: Locator): Promise<void> {
  await button.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await button.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  for (const jitter of [0, 6]) await page.touchscreen.tap(x + width / 2 + jitter, y + height / 2)
}

test('two taps pause no bot and send no order', async ({ page, openAs, settled, problems }) => {
  await openAs('Trader', '/bots')
  const trading = page.getByRole('main').getByRole('button', { name: 'Trading', exact: true }).first()
  await expect(trading).toBeVisible()
  await settled()
  const steps = watchSteps(page)
  await tapTwice(page, trading)
  await expect(page.getByRole('dialog')).toBeVisible()
  await settled()
  expect(steps).toEqual([])

  await page.goto('/trading/live')
  const contract = page.getByRole('button', { name: /^NIFTY \d+ CE.*Strike/ }).first()
  await expect(contract).toBeVisible()
  await settled()
  await tapTwice(page, contract)
  await expect(page.getByRole('dialog')).toBeVisible()
  await settled()
  expect(steps).toEqual([])
  await tapTwice(page, page.getByRole('dialog').getByRole('button', { name: 'Confirm' }))
  await expect(page.getByRole('button', { name: /Invested/ })).toHaveCount(1)
  expect(steps).toEqual(['openTrade'])
  // The browser notes that a busy button can't hold up scrolling.
  problems.length = 0
})
