import { programNamed, stopProgram } from '../local-service/world/operations/supervisor'
import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'

test('an administrator finds what hangs, reads its log and starts it again', async ({ page, openAs, service }) => {
  const program = programNamed(service.world, 'telegram')
  if (program) stopProgram(service.world, program)
  await openAs('Administrator', '/admin/machine-dashboard')
  await expect(page.getByText('1/2 Active')).toBeVisible()
  await page.getByRole('button', { name: 'Logs telegramQueue' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('STOPPED')
  await expect(dialog.getByRole('region', { name: 'Log of telegramQueue' })).toContainText('jobs wait')
  await dialog.getByRole('button', { name: 'Close' }).click()

  await page.getByRole('button', { name: 'Reload' }).first().click()
  await expect(dialog).toContainText('Reload supervisor configuration on HUB?')
  await dialog.getByRole('button', { name: 'Reload' }).click()
  await expect(page.getByText('2/2 Active')).toBeVisible()
})

test('a user gets a place on the enterprise machine and loses it again', async ({ page, openAs, service }) => {
  const trader = personOf(service, 'Trader')
  const bots = service.world.botsOf(trader.id)
  const release = await holdAnswersTo(page, 'listMachines')
  await openAs('Administrator', '/admin/enterprise-allotment')
  await page.getByRole('combobox', { name: 'Machine to allot onto' }).click()
  await expect(page.getByRole('alert')).toHaveText('Nothing to choose from yet')
  release()
  await page.getByRole('option', { name: /Enterprise/ }).click()
  await page.getByLabel('User email (on hub)').fill(trader.email)
  await page.keyboard.press('Enter')
  const row = page.getByRole('row').filter({ hasText: trader.name })
  await expect(row).toContainText(`${bots.length} bot(s)`)

  await row.getByRole('button', { name: 'Dis-allot' }).click()
  await expect(page.getByRole('dialog')).toContainText(`This will delete ${trader.name} and ALL their bots`)
  await page.getByRole('dialog').getByRole('button', { name: 'Dis-allot' }).click()
  await expect(row).toHaveCount(0)
  expect(service.world.botsOf(trader.id)).toEqual(bots)
})
