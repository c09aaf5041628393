import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, test } from './fixtures'

test('staff find the program that has stopped, clear what is stuck and start it again', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Administrator', '/admin/supervisor')
  const program = page.getByRole('row', { name: /^worker-child-open/ }).first()
  await program.getByRole('button', { name: 'Force stop' }).click()
  const dialog = page.getByRole('dialog', { name: 'Force stop worker-child-open?' })
  await dialog.getByLabel('Reason').fill('It hangs')
  await dialog.getByRole('button', { name: 'Force stop' }).click()
  await expect(program).toContainText('STOPPED')
  await expect(page.getByRole('row', { name: /Force stop · done/ })).toContainText('It hangs')

  const stopped = service.world.operations.programs.find(({ key }) => key === 'child-open')?.spells.at(-1)
  if (stopped) stopped.from -= 600_000
  await page.goto('/admin/queue-manager')
  const queue = page.getByRole('row', { name: /^childOpenQueue/ })
  await expect(queue).toContainText('ALERT')
  await expect(queue).toContainText('No running processes')
  await queue.getByRole('button', { name: 'Clear' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Clear' }).click()
  await expect(queue).toContainText('OK')

  await page.goto('/admin/supervisor')
  await program.getByRole('button', { name: 'Start' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Start' }).click()
  await expect(program).toContainText('RUNNING')
})

test('the automatic scaling saves no mistyped number, and a refresh takes back only earlier changes', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Administrator', '/admin/queue-manager')
  await settled()
  const cooldown = page.getByLabel('Cooldown (seconds)')
  const target = page.getByLabel('Target pending per worker')
  const stored = await cooldown.inputValue()
  await cooldown.press('End')
  await page.keyboard.type('-')
  await expect(page.getByText('Enter a number')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Save settings' })).toBeDisabled()

  await cooldown.fill('100')
  const release = await holdAnswersTo(page, 'adminQueueWorkerWorkloadAutoScaleConfig')
  await page.getByRole('button', { name: 'Refresh', exact: true }).first().click()
  await target.fill('77')
  release()
  await expect(cooldown).toHaveValue(stored)
  await expect(target).toHaveValue('77')
})

test('after a lost answer the dialog tells that the new setting is there already', async ({
  page,
  openAs,
  problems,
}) => {
  await openAs('Administrator', '/admin/env-manager')
  await page.getByRole('button', { name: 'Add variable' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Key').fill('new limit')
  await dialog.getByLabel('Value', { exact: true }).fill('7')
  const lost = await loseAnswersTo(page, 'adminEnvCreate')
  await dialog.getByRole('button', { name: 'Add' }).click()
  await expect(dialog).toContainText('Key already exists')
  await expect(dialog.getByRole('button', { name: 'Add' })).toBeDisabled()
  expect(lost.sent).toBe(1)
  problems.splice(0)
})

test('a key is written as it is spelt, though a phone composes its words letter by letter', async ({
  page,
  openAs,
}) => {
  await openAs('Administrator', '/admin/env-manager')
  await page.getByRole('button', { name: 'Add variable' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Key').focus()
  const keyboard = await page.context().newCDPSession(page)
  for (const word of ['mail', 'sender']) {
    for (let end = 1; end <= word.length; end++) {
      const composed = { text: word.slice(0, end), selectionStart: end, selectionEnd: end }
      await keyboard.send('Input.imeSetComposition', composed)
    }
    if (word === 'mail') await keyboard.send('Input.insertText', { text: 'mail ' })
  }
  await dialog.getByRole('button', { name: 'Add' }).click()
  await expect(page.getByText('MAIL_SENDER', { exact: true })).toBeVisible()
})

test('a date filter counts once it is whole, and no more once it has been emptied key by key', async ({
  page,
  openAs,
}) => {
  await openAs('Administrator', '/admin/queue-monitor')
  const from = page.getByLabel('From Date')
  const clearAll = page.getByRole('button', { name: 'Clear All' })
  await from.fill('0202-03-13')
  await from.blur()
  await expect(from).toHaveValue('')
  await expect(clearAll).toBeHidden()
  await from.fill('2026-03-13')
  await expect(clearAll).toBeVisible()
  await from.focus()
  for (const key of ['Backspace', 'ArrowRight', 'Backspace', 'ArrowRight', 'Backspace']) await page.keyboard.press(key)
  await from.blur()
  await expect(clearAll).toBeHidden()
})
