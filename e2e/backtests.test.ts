import { expect, test } from './fixtures'

test('replays a day to its end, reads the results and deletes the run', async ({ page, openAs, service }) => {
  await openAs('Trader', '/backtest')
  await page.getByRole('button', { name: 'New backtest' }).click()
  const form = page.getByRole('dialog')
  await form.getByRole('button', { name: 'Start backtest' }).click()
  await expect(page.getByText('Select at least one bot')).toBeVisible()
  await form.getByRole('combobox', { name: 'Bots' }).click()
  await page.getByRole('option', { name: 'Bank Swing' }).click()
  await page.keyboard.press('Escape')
  const interval = form.getByRole('spinbutton', { name: 'Bot evaluation interval' })
  await interval.press('End')
  await interval.press('-')
  await form.getByRole('button', { name: 'Start backtest' }).click()
  await expect(page.getByText('Enter the evaluation interval')).toBeVisible()
  await interval.fill('93')
  await form.getByRole('button', { name: 'Start backtest' }).click()
  await expect(page.getByText('Backtest queued')).toBeVisible()

  const row = page.getByRole('row', { name: /Bank Swing/ }).first()
  await expect(row.getByRole('button', { name: 'Stop backtest' })).toBeVisible()
  const [run] = service.world.backtests
  if (run) run.startedAt -= 60_000
  await page.getByRole('button', { name: 'Refresh' }).click()
  await expect(row).toContainText('Completed')

  await row.getByRole('button', { name: 'Results' }).click()
  const results = page.getByRole('dialog')
  await expect(results.getByRole('heading')).toContainText('Backtest results — 2026-03-12')
  await expect(results.getByText(/^(BUY|SELL) · closed$/).first()).toBeVisible()
  await results.getByRole('button', { name: 'Close' }).click()

  await row.getByRole('button', { name: 'Delete backtest' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('Backtest deleted')).toBeVisible()
  expect(service.world.backtests).not.toContain(run)
})

test('opens the run that the address names, and stops it', async ({ page, openAs, service }) => {
  const [run] = service.world.backtests
  if (run) run.startedAt = service.world.now() - 5_000
  await openAs('Trader', `/backtest/${run?.id}`)
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
  await page.getByRole('button', { name: 'Stop backtest' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Stop' }).click()
  await expect(page.getByText('Stop requested')).toBeVisible()
  expect(run?.stoppedAt).not.toBeNull()
})
