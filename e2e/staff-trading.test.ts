import { expect, test } from './fixtures'
import { endDoubleClick } from './moves'

test('an administrator finds the bots that lose today, and pauses one', async ({ page, openAs, service }) => {
  await openAs('Administrator', '/admin/bots')
  const choose = async (filter: string, choice: string) => {
    await page.getByRole('combobox', { name: filter, exact: true }).click()
    await page.getByRole('option', { name: choice, exact: true }).click()
  }
  await choose('P&L', 'In Loss')
  await choose('Date', 'Traded Today')
  await choose('Status', 'Active')
  await expect(page).toHaveURL('/admin/bots?pnl=loss&dateFor=today&status=true')

  const row = page.locator('tbody:not([inert])').getByRole('row').first()
  await expect(row).toContainText('-₹')
  const name = (await row.getByText(/^#\d+$/).textContent()) ?? ''
  const isRunning = () => service.world.bots.find(({ id }) => `#${id}` === name)?.status
  expect(isRunning()).toBe(true)
  await row.getByRole('button', { name: 'Stop bot' }).click()
  await expect(page.getByText('Bot deactivated')).toBeVisible()
  await expect(page.getByRole('row').filter({ hasText: name })).toHaveCount(0)
  expect(isRunning()).toBe(false)

  await page.getByRole('row').nth(1).getByText('ON').click()
  await expect(page).toHaveURL(/\/admin\/bots\/\d+$/)
  await page.goBack()
  await expect(page.getByRole('combobox', { name: 'P&L', exact: true })).toHaveValue('In Loss')
})

test('a double click stops only one bot', async ({ page, openAs, service }) => {
  await openAs('Administrator', '/admin/bots?status=true')
  const idIn = async (place: number) =>
    (await page
      .getByRole('row')
      .nth(place)
      .getByText(/^#\d+$/)
      .textContent()) ?? ''
  const ids = [await idIn(1), await idIn(2)]
  const doubleClick = endDoubleClick(page, ids[1] ?? '')
  await page.getByRole('row').nth(1).getByRole('button', { name: 'Stop bot' }).click()
  await doubleClick
  await expect(page.getByText('Bot deactivated')).toBeVisible()
  const running = ids.map((id) => service.world.bots.find((bot) => `#${bot.id}` === id)?.status)
  expect(running).toEqual([false, true])
})

test('a double click neither starts a bot again nor reaches the one below the menu', async ({
  page,
  openAs,
  service,
  settled,
}) => {
  await page.setViewportSize({ width: 1024, height: 768 })
  await openAs('Administrator', '/admin/bots?status=true&sortBy=name&sortOrder=asc')
  const states = () => new Map(service.world.bots.map(({ id, status, isLive }) => [id, `${status} ${isLive}`]))
  const changedSince = (before: Map<number, string>) => [...states()].filter(([id, state]) => before.get(id) !== state)
  const first = page.getByRole('row').nth(1)
  const stop = first.getByRole('button', { name: 'Stop bot' })
  await expect(stop).toBeVisible()
  const before = states()
  await stop.dblclick({ delay: 120 })
  await expect(page.getByText('Bot deactivated')).toBeVisible()
  await settled()
  expect(changedSince(before)).toHaveLength(1)

  const then = states()
  await first.getByRole('button', { name: 'More' }).click()
  await page.getByRole('menuitem', { name: /safe mode/ }).dblclick({ delay: 120 })
  await expect(page.getByText(/^Safe mode/)).toBeVisible()
  await settled()
  expect(changedSince(then)).toEqual([])
})

test('an administrator goes from an open trade to all trades on its contract', async ({ page, openAs, service }) => {
  await openAs('Administrator', '/admin/trades/open')
  const table = page.getByRole('table', { name: 'All Open Trades' })
  await table
    .getByRole('row')
    .nth(1)
    .getByText(/PAPER|LIVE/)
    .click()
  await expect(page).toHaveURL(/\/admin\/trades\/\d+$/)
  const contract = service.world.positions.get(Number(page.url().split('/').at(-1)))?.contract.id
  await page.goto(`/admin/trades?derivativeId=${contract}`)
  const count = [...service.world.positions.values()].filter((position) => position.contract.id === contract).length
  await expect(page.getByText(`Total: ${count} trades`)).toBeVisible()
})
