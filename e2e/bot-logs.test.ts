import { expect, test } from './fixtures'

test('an administrator finds in a user’s bot logs what the bot did', async ({ page, openAs, service }) => {
  const bot = service.world.botsOf(11)[0]
  const opened = service.world.positionsOf(11).findLast((position) => position.bot === bot)
  await openAs('Administrator', `/admin/bots/${bot?.id}/process-logs`)
  const total = page.getByText(/Bot: Morning Momentum .* • Total: \d+/)
  const all = await total.innerText()
  await page.getByLabel('Event Type').fill('OPEN')
  await expect(total).not.toHaveText(all)
  await expect(
    page
      .getByRole('article')
      .first()
      .getByRole('button', { name: /^View \d+ Events?/ }),
  ).toBeVisible()
  await page
    .getByRole('button', { name: /^View \d+ Events?/ })
    .first()
    .click()
  await expect(page.getByText(`Trade ID: ${opened?.id}`)).toBeVisible()

  await page.goto(`/admin/bots/${bot?.id}/raw-logs`)
  await expect(page.getByText(`OPEN trade #${opened?.id}`)).toBeVisible()
  await page.getByRole('link', { name: 'Back to Bot' }).click()
  await expect(page).toHaveURL(`/admin/bots/${bot?.id}`)
})
