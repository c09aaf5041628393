import { readFile } from 'node:fs/promises'
import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'
import { typeAtOnce } from './moves'

test('staff find an error by a scan, and its file with the newest of a million lines', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/log-errors')
  const shown = page.getByText(/^Showing 1 to 15 of/)
  const before = await shown.innerText()
  await page.getByRole('button', { name: 'Scan Logs' }).click()
  await expect(page.getByText(/^Scan completed/)).toBeVisible()
  await expect(shown).not.toHaveText(before)
  await page.getByRole('button', { name: 'Show details' }).first().click()
  const detail = page.getByRole('dialog', { name: 'Error Detail' })
  await expect(detail.getByLabel('Context Before')).toContainText('INFO')
  await detail.getByRole('button', { name: 'Analyze with AI' }).click()
  await expect(detail).toContainText('Fix Suggestion')

  await page.goto('/admin/logs?search=worker-market-feed')
  const lines = page.getByRole('region', { name: 'Log lines' })
  await expect(page.getByText(/^Showing 1 to 500 of 1[\d,]{8,} lines$/)).toBeVisible()
  await page.getByRole('button', { name: 'Last', exact: true }).click()
  await expect(page.getByRole('button', { name: 'Next', exact: true })).toBeDisabled()
  await expect(lines).toContainText('[2026-03-14 12:')

  await page.getByRole('button', { name: 'Clear log file' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Successfully deleted log file "worker-market-feed.log".')).toBeVisible()
})

test('a typed date without data brings up one warning', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/api-logs')
  const day = page.getByLabel('Filter by Date')
  await expect(page.getByText(/dates? available/)).toBeVisible()
  await day.click({ position: { x: 14, y: 20 } })
  await typeAtOnce(page, '01012020')
  await expect(day).toHaveValue('2020-01-01')
  const warnings = page.getByText(/^No data available for/)
  await expect(warnings.last()).toContainText('1 Jan 2020')
  expect(await warnings.count()).toBe(1)
})

test('no date is marked as having no data before the dates have loaded', async ({ page, openAs }) => {
  const release = await holdAnswersTo(page, 'adminApiLogsAvailableDates')
  await openAs('Administrator', '/admin/api-logs')
  await page.getByLabel('Filter by Date').fill('2020-01-01')
  await page.getByRole('button', { name: 'View available dates' }).click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Loading dates...' })).toBeVisible()
  release()
  await expect(page.getByLabel('This date has no data')).toBeVisible()
})

test('a file that staff upload comes back as it was', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/file-manager')
  await page.getByRole('button', { name: 'Upload' }).click()
  const content = Buffer.from('<script>document.title = "run"</script>')
  const file = { name: 'ünïcode.html', mimeType: 'text/html', buffer: content }
  await page.locator('input[type=file]').setInputFiles(file)
  await page.getByRole('dialog').getByRole('button', { name: 'Upload' }).click()
  const row = page.getByRole('row', { name: /ünïcode.html/ })
  await expect(row).toContainText('39 B')

  const saved = page.waitForEvent('download')
  await row.getByRole('button', { name: 'Download' }).click()
  const download = await saved
  expect(download.suggestedFilename()).toBe(file.name)
  expect(await readFile(await download.path())).toEqual(content)

  await row.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(row).toBeHidden()
})
