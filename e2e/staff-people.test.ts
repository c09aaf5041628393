import type { Page } from '@playwright/test'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'
import { watchSteps } from './moves'

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click()
const inDialog = (page: Page) => page.getByRole('dialog')

async function chooseMore(page: Page, entry: string): Promise<void> {
  await press(page, 'More Actions')
  await page.getByRole('menuitem', { name: entry }).click()
}

/** The service carries out each step, but its answer is lost. */
const STEPS: [name: string, path: string, sends: string, take: (page: Page) => Promise<void>][] = [
  [
    'Reset Password',
    '/admin/users/:trader',
    'resetUserPassword',
    async (page) => {
      await chooseMore(page, 'Reset Password')
      await inDialog(page).getByRole('button', { name: 'Generate' }).click()
      await inDialog(page).getByRole('button', { name: 'Reset Password' }).click()
    },
  ],
  [
    'Edit User',
    '/admin/users/:trader',
    'updateUser',
    async (page) => {
      await chooseMore(page, 'Edit User')
      await inDialog(page).getByRole('button', { name: 'Save' }).click()
    },
  ],
  ['Approve', '/admin/user-approvals', 'approveUser', (page) => press(page, 'Approve')],
  [
    'Create staff',
    '/admin/staff',
    'createStaff',
    async (page) => {
      await press(page, 'Add staff')
      await inDialog(page).getByLabel('Name', { exact: true }).fill('Ila Menon')
      await inDialog(page).getByLabel('Email', { exact: true }).fill('ila@orvixbot.example')
      await inDialog(page).getByRole('button', { name: 'Create staff' }).click()
    },
  ],
]

for (const [name, path, sends, take] of STEPS)
  test(`does not call "${name}" failed when its answer is lost`, async ({ page, openAs, service, problems }) => {
    await openAs('Administrator', path.replace(':trader', String(personOf(service, 'Trader').id)))
    await loseAnswersTo(page, sends)
    await take(page)
    await expect(page.getByText('may have been done all the same')).toBeVisible()
    await expect(page.getByText(/^Failed to/)).toHaveCount(0)
    problems.splice(0)
  })

test('finds a new plan whose answer was lost, and does not take an older one of the same name for it', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { plans } = service.world.investments
  const older = plans[0]?.name ?? ''
  const count = plans.length
  await openAs('Administrator', '/admin/investment-plans/create')
  await page.getByLabel('Plan Name *').fill(`${older} `)
  await page.getByLabel('Seat Count *').fill('8')
  await page.getByLabel('Admin Account *').click()
  await page.getByRole('option', { name: 'Main pool account' }).click()
  await page.getByLabel('Bot Name *').fill('Evening Runner')

  // The request itself is lost, so there is no new plan, although an older one has the same name.
  const isCreation = (method: string) => method === 'POST'
  await page.route('**/admin/investment-plans', (route) =>
    isCreation(route.request().method()) ? route.abort() : route.fallback(),
  )
  await press(page, 'Create Plan')
  await expect(page.getByText('may have been done all the same')).toBeVisible()
  await expect(page).toHaveURL(/\/create$/)
  await page.unroute('**/admin/investment-plans')

  await page.route('**/admin/investment-plans', async (route) => {
    if (!isCreation(route.request().method())) return route.fallback()
    await route.fetch()
    return route.abort()
  })
  await press(page, 'Create Plan')
  await press(page, 'Make another')
  await expect(page).toHaveURL('/admin/investment-plans')
  expect(plans).toHaveLength(count + 1)
  problems.splice(0)
})

test('asks before a broker is called once more, also after another method', async ({ page, openAs, problems }) => {
  const showAccounts = await holdAnswersTo(page, '/accounts')
  await openAs('Administrator', '/admin/upstox-playground')
  const open = (method: string) => page.getByRole('button', { name: method, exact: true }).click()
  const calls = await loseAnswersTo(page, '/execute')
  await open('Get Profile')
  await expect(page.getByRole('button', { name: 'Execute' })).toBeDisabled()
  showAccounts()
  await press(page, 'Execute')
  await expect(page.getByText('may have been done all the same').first()).toBeVisible()
  await open('Get Funds')
  await open('Get Profile')
  await press(page, 'Execute')
  await expect(inDialog(page)).toContainText('Execute again?')
  expect(calls.sent).toBe(1)
  problems.splice(0)
})

test('says in the panel that a paying user has no broker yet', async ({ page, openAs, service, settled }) => {
  const { world } = service
  const user = world.people.find(({ id, plan }) => plan && plan.cost > 0 && !world.brokerAccountsOf(id).length)
  await openAs('Administrator', `/admin/users/${user?.id}`)
  await expect(page.getByText('No broker account is connected')).toBeVisible()
  await settled()
  await expect(page.getByRole('alert')).toHaveCount(0)
})

test('shows what a colleague has decided about a plan request meanwhile', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/plan-requests')
  const cards = page.getByRole('listitem').filter({ has: page.getByRole('button', { name: 'Approve' }) })
  const request = service.world.billing.requests.findLast(({ status }) => status === 'pending')
  await expect(cards.first()).toContainText(`#${request?.userId}`)
  const left = (await cards.count()) - 1
  if (request) request.status = 'rejected'
  await cards.first().getByRole('button', { name: 'Approve' }).click()
  await inDialog(page).getByRole('button', { name: 'Approve' }).click()
  await expect(page.getByText('This request is rejected already.')).toBeVisible()
  await inDialog(page).getByRole('button', { name: 'Cancel' }).click()
  await expect(cards).toHaveCount(left)
  problems.splice(0)
})

test('empties a search for visitors, and removes a single filter of the derivatives', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/ip-journeys')
  await page.getByRole('tab', { name: 'All Journeys' }).click()
  const search = page.getByLabel('Search by IP')
  await search.fill('no such address')
  await search.press('Enter')
  await expect(page.getByText('No IP journeys found')).toBeVisible()
  await search.fill('')
  await expect(page.getByRole('list', { name: 'All journeys' })).toBeVisible()

  await page.goto('/admin/derivatives')
  const choose = async (filter: string, choice: string) => {
    await page.getByRole('combobox', { name: filter, exact: true }).click()
    await page.getByRole('option', { name: choice, exact: true }).click()
  }
  await choose('Market Type', 'Options')
  await choose('Expired', 'Not Expired')
  const taken = page.waitForRequest((request) => {
    const sent = request.postData() ?? ''
    return sent.includes('adminDerivativesList') && sent.includes('marketType') && !sent.includes('isExpired')
  })
  await page.getByRole('button', { name: 'Clear' }).nth(1).click()
  await taken
})

test('the keyboard goes on with the next row, where a press meant for the row before does nothing', async ({
  page,
  openAs,
  settled,
  service,
}) => {
  const [first, second, third] = service.world.crowd().filter(({ approval }) => approval === 'pending')
  await openAs('Administrator', '/admin/user-approvals')
  const rowOf = (person?: { email: string }) => page.getByRole('row', { name: person?.email })
  const approve = rowOf(second).getByRole('button', { name: 'Approve' })
  await rowOf(first).getByRole('button', { name: 'Approve' }).press('Enter')
  await expect(rowOf(second)).toBeFocused()
  await page.keyboard.press('Enter')
  await settled()
  expect(second?.approval).toBe('pending')

  await expect(async () => {
    await page.keyboard.press('Tab')
    await expect(approve).toBeFocused({ timeout: 100 })
  }).toPass()
  await page.keyboard.press('Enter')
  await expect(rowOf(third)).toBeFocused()
  expect(second?.approval).toBe('approved')
})

test('Enter in a field deletes no trades, and creates no plan or discount code', async ({ page, openAs, settled }) => {
  const steps = watchSteps(page)
  await openAs('Administrator', '/admin/users/11')
  for (const [path, opener, field, text] of [
    ['/admin/users/11', 'Delete by Date', 'Start Date', '2026-03-12'],
    ['/admin/discount-codes', 'Create', 'Name', 'Spring'],
    ['/admin/plans', 'New Plan', 'Plan Name *', 'Spring'],
  ] as const) {
    await page.goto(path)
    await press(page, opener)
    const entered = inDialog(page).getByLabel(field, { exact: true })
    await entered.fill(text)
    await entered.press('Enter')
    await settled()
    await expect(entered).toHaveValue(text)
  }
  expect(steps.filter((step) => /delete|create/i.test(step))).toEqual([])
})

test('a campaign is not saved while only half of its new time is typed', async ({
  page,
  openAs,
  service: { world },
  settled,
}) => {
  const campaign = world.campaigns.find(({ scheduled_at }) => Date.parse(scheduled_at ?? '') > world.now())
  await openAs('Administrator', `/admin/campaigns/${campaign?.id}`)
  const steps = watchSteps(page)
  const time = page.getByLabel('Send At')
  await time.focus()
  await time.press('Backspace')
  for (const button of ['Save as Draft', 'Update & Schedule']) {
    await page.getByRole('button', { name: button }).click()
    await expect(page.getByText('Enter the whole date and time').first()).toBeVisible()
    await settled()
    expect(steps).toEqual([])
  }
})
