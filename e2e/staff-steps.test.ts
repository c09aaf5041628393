import type { Page } from '@playwright/test'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'
import { visit } from './moves'

const STEPS = [
  {
    step: 'toggleFeatureFlag',
    path: '/admin/troubleshoot',
    load: 'getFeatureFlags',
    button: (page: Page) => page.getByRole('switch', { name: 'Allow Trading, Everyone' }),
    question: 'Disable',
  },
  {
    step: '/toggle-active',
    path: '/admin/market-feed-manager',
    load: '/v1/admin/market-feed-manager/tokens',
    button: (page: Page) => page.getByRole('button', { name: 'Active', exact: true }).first(),
  },
  {
    step: '/run',
    path: '/admin/schedule-manager',
    load: '/v1/admin/schedule-manager/definitions',
    button: (page: Page) => page.getByRole('button', { name: 'Run now' }).first(),
  },
]

for (const { step, path, load, button, question } of STEPS) {
  test(`a step on ${path} is not taken twice while its outcome is unknown`, async ({
    page,
    openAs,
    service,
    problems,
  }) => {
    const tries = await loseAnswersTo(page, step, () => service.behave({ fail: { [load]: { status: 500 } } }))
    const press = async () => {
      await button(page).click()
      if (question) await page.getByRole('dialog').getByRole('button', { name: question }).click()
    }
    await openAs('Administrator', path)
    await expect(button(page)).toBeVisible()
    await press()
    await expect(page.getByText('may have been done all the same')).toBeVisible()
    await press()
    await expect(page.getByText('It is still unknown whether this was done')).toBeVisible()
    service.behave()
    await press()
    await expect(page.getByText('What is shown is up to date again')).toBeVisible()
    expect(tries.sent).toBe(1)
    problems.length = 0
  })
}

test('a second press on the button that stops the feed does not start it again', async ({ page, openAs, service }) => {
  await openAs('Administrator', '/admin/market-feed-manager')
  const stop = page.getByRole('button', { name: 'Stop', exact: true })
  await expect(stop).toBeVisible()
  const release = await holdAnswersTo(page, '/market-feed-manager/status')
  await stop.click()
  await expect(page.getByText('MarketFeedManager stopped')).toBeVisible()
  await stop.click({ force: true })
  release()
  await expect(page.getByText(/STOPPED/)).toBeVisible()
  expect(service.world.operations.feed.actions.filter(({ action }) => action === 'start')).toEqual([])
})

test('an analysis is not ordered twice when staff leave the screen and come back before the answer', async ({
  page,
  openAs,
  service,
}) => {
  const path = '/admin/open-session-analysis'
  const release = await holdAnswersTo(page, `${path}/run`)
  await openAs('Administrator', path)
  const order = page.getByRole('button', { name: 'Generate Today' })
  const ordered = page.waitForRequest(`**${path}/run`)
  await order.click()
  await ordered
  await visit(page, '/admin/machines')
  await visit(page, path)
  await expect(order).toBeDisabled()
  await order.click({ force: true })
  await expect(page.getByText('completed').first()).toBeVisible()
  const showIt = await holdAnswersTo(page, path)
  release()
  await expect(page.getByText('The analysis has been ordered')).toBeVisible()
  await expect(order).toBeDisabled()
  await order.click({ force: true })
  showIt()
  await expect(order).toBeEnabled()
  expect(service.world.analyses).toHaveLength(1)
})

test('a campaign whose time has passed goes out only after a confirmation', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { campaigns } = service.world
  const [campaign] = campaigns
  if (!campaign) throw new Error('There is no campaign')
  const scheduled_at = new Date(service.world.now() - 86_400_000).toISOString()
  campaign.status = 'draft'
  campaign.schedule_type = 'once'
  campaign.scheduled_at = scheduled_at
  campaign.target_type = 'all_users'
  await openAs('Administrator', `/admin/campaigns/${campaign.id}`)
  await page.getByLabel('Campaign Name').press('Enter')
  const question = page.getByRole('dialog', { name: 'Send Now' })
  await expect(question).toContainText('goes out at once. Who gets it: All Users.')
  // A colleague sends it while the question stands open.
  campaign.status = 'scheduled'
  await question.getByRole('button', { name: 'Send now' }).click()
  await expect(page.getByText('sent or stopped meanwhile, so nothing was saved')).toBeVisible()
  campaign.status = 'draft'
  await page.getByLabel('Campaign Name').press('Enter')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Save as Draft' }).click()
  await expect(page.getByText('Campaign updated')).toBeVisible()
  expect(campaign.status).toBe('draft')
  problems.length = 0
})

test('a new campaign without an answer keeps its recipients, and is created again only after a question', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { name } = personOf(service, 'Trader')
  const tries = await loseAnswersTo(page, '/admin/campaigns')
  await openAs('Administrator', '/admin/campaigns/create')
  await page.getByLabel('Campaign Name').fill('Spring')
  await page.getByRole('combobox', { name: 'Target Audience' }).click()
  await page.getByRole('option', { name: 'Specific Users' }).click()
  await page.getByRole('combobox', { name: 'Select Users' }).fill(name)
  await page.getByRole('option', { name }).first().click()
  await page.getByRole('button', { name: 'Save as Draft' }).click()
  await expect(page.getByText('may have been sent all the same')).toBeVisible()

  await page.reload()
  await expect(page.getByText('it may have arrived')).toBeVisible()
  await expect(page.getByRole('main').getByText(name)).toBeVisible()
  await page.getByRole('button', { name: 'Save as Draft' }).click()
  await page.getByRole('dialog', { name: 'Send again?' }).getByRole('button', { name: 'Cancel' }).click()
  expect(tries.sent).toBe(1)
  problems.length = 0
})
