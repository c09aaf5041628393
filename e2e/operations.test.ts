import { isRecord } from '../src/shared/storedJson'
import { expect, test } from './fixtures'
import { visit } from './moves'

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

/** As the service sends a list that it has filtered: each entry under its old place. */
function withKeys(value: unknown): unknown {
  if (Array.isArray(value)) return Object.fromEntries(value.map((entry, place) => [place + 1, withKeys(entry)]))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withKeys(field)]))
}

test('no screen of the servers goes with a list that is none', async ({ page, openAs, settled, problems }) => {
  await openAs('Administrator', '/admin/commands')
  await settled()
  await page.route('**/api/v1/**', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, json: withKeys(await response.json()) })
  })
  const screens = [
    ...['queue-monitor', 'queue-manager', 'service-analytics', 'machines', 'machine-connections', 'machine-dashboard'],
    ...['env-manager', 'market-feed-manager', 'schedule-manager', 'troubleshoot', 'logs', 'log-errors'],
    ...['trader-managers', 'user-dashboard', 'trade-dashboard', 'broker-analytics', 'reports/brenlo-dashboard'],
  ]
  const gone: string[] = []
  for (const screen of screens) {
    await visit(page, `/admin/${screen}`)
    await settled()
    if (await page.getByText('This could not be shown').count()) gone.push(screen)
  }
  expect(gone).toEqual([])
  // A list that is needed may say that it could not be loaded.
  expect(problems.splice(0).filter((problem) => problem.startsWith('uncaught'))).toEqual([])
})
