import type { Page } from '@playwright/test'
import { isOpen } from '../local-service/world/figures'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'
import { setVisibility, visit } from './moves'

interface Step {
  name: string
  path: string
  /** The request that the step sends. */
  sends: string
  /** The request that loads the changed state. */
  shows: string
  /** `ready` runs right before the press that takes the step. */
  take: (page: Page, ready?: () => Promise<void>) => Promise<void>
  /** Whether a question has to be confirmed before the first request leaves. */
  asks?: boolean
  /** Whether the form stays open after a try. */
  stays?: boolean
}

const dialogOf = (page: Page) => page.getByRole('dialog')

const deploy =
  (opener: string, name?: string) =>
  async (page: Page, ready?: () => Promise<void>): Promise<void> => {
    await page.getByRole('button', { name: opener, exact: true }).click()
    const dialog = dialogOf(page)
    if (name) await dialog.getByLabel('Instance Name').fill(name)
    await ready?.()
    await dialog.getByRole('button', { name: 'Deploy', exact: true }).click()
  }

const STEPS: Step[] = [
  {
    name: 'an order manager',
    path: '/admin/order-managers',
    sends: 'cloudDeploy',
    shows: 'list',
    take: deploy('Deploy', 'om-new'),
    stays: true,
  },
  {
    name: 'a trader manager',
    path: '/admin/trader-managers',
    sends: 'cloudDeploy',
    shows: 'list',
    take: deploy('Deploy', 'tm-new'),
    stays: true,
  },
  {
    name: 'payouts',
    path: '/admin/investment-plans',
    sends: '/payouts/initiate',
    shows: '/v1/admin/investment-plans',
    asks: true,
    async take(page, ready) {
      const row = page.getByRole('row').filter({ hasText: 'deployed' }).first()
      await row.getByRole('button', { name: 'More' }).click()
      await ready?.()
      await page.getByRole('menuitem', { name: 'Initiate Payouts' }).click()
    },
  },
]

for (const { name, path, sends, shows, take, asks, stays } of STEPS)
  test(`orders ${name} only once while the outcome is unknown`, async ({
    page,
    openAs,
    service,
    problems,
    settled,
  }) => {
    await openAs('Administrator', path)
    await settled()
    const requests = await loseAnswersTo(page, sends)
    service.behave({ fail: { [shows]: { status: 500 } } })
    const again = async (ready?: () => Promise<void>) => {
      await settled()
      if (stays) await dialogOf(page).getByRole('button', { name: 'Cancel' }).click()
      await expect(dialogOf(page)).toHaveCount(0)
      await take(page, ready)
    }
    await take(page)
    if (asks) await dialogOf(page).getByRole('button', { name: 'OK' }).click()
    await expect(page.getByText('may have been done all the same').first()).toBeVisible()
    await again()
    await expect(page.getByText('It is still unknown whether this was done').first()).toBeVisible()
    // Lists that refresh by themselves would show the outcome before the press does. They rest while nobody sees them.
    await again(async () => {
      await setVisibility(page, 'hidden')
      await settled()
      service.behave()
    })
    await expect(page.getByText('What is shown is up to date again').first()).toBeVisible()
    expect(requests.sent).toBe(1)
    problems.splice(0)
  })

test('credits a wallet only once while the outcome is unknown', async ({ page, openAs, service, problems }) => {
  const trader = personOf(service, 'Trader')
  await openAs('Administrator', `/admin/users/${trader.id}`)
  const open = page.getByRole('button', { name: 'Add Credits' })
  await open.click()
  const requests = await loseAnswersTo(page, 'addUserMainWalletBalance')
  service.behave({ fail: { getUserViewData: { status: 500 } } })
  await dialogOf(page).getByLabel('Amount').fill('500')
  await dialogOf(page).getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('What you see may be out of date')).toBeVisible()
  await expect(dialogOf(page)).toHaveCount(0)
  service.behave()
  await open.click()
  await expect(page.getByText('User data refreshed')).toBeVisible()
  await expect(dialogOf(page)).toHaveCount(0)
  expect(requests.sent).toBe(1)
  problems.splice(0)
})

/** Dialogs that give something to a user, each with the request that it sends and the text that then shows the gift. */
const GIFTS = [
  {
    name: 'credit',
    path: '/admin/users/:trader',
    sends: 'addUserMainWalletBalance',
    result: /₹9,0\d,/,
    async give(page: Page) {
      await page.getByRole('button', { name: 'Add Credits' }).click()
      await dialogOf(page).getByLabel('Amount').fill('900000')
      await dialogOf(page).getByRole('button', { name: 'Add', exact: true }).click()
    },
  },
  {
    name: 'plan',
    path: '/admin/users',
    sends: 'updateUserPlan',
    result: 'Enterprise',
    async give(page: Page) {
      await page.getByRole('button', { name: 'Change Plan' }).first().click()
      await dialogOf(page).getByRole('combobox', { name: 'Select Plan' }).click()
      await page.getByRole('option', { name: 'Enterprise' }).click()
      await dialogOf(page).getByRole('button', { name: 'Update Plan' }).click()
    },
  },
]

/** Waits for the next answer that holds what a user has been given. */
const answerThatShowsGifts = (page: Page) =>
  page.waitForResponse((response) => /"getUserViewData"|"userList"/.test(response.request().postData() ?? ''))

for (const { name, path, sends, result, give } of GIFTS)
  test(`shows a ${name} that was given while staff left the screen and came back`, async ({
    page,
    openAs,
    service,
    settled,
  }) => {
    const address = path.replace(':trader', String(personOf(service, 'Trader').id))
    await openAs('Administrator', address)
    await settled()
    const shown = page.getByRole('main').getByText(result)
    const before = await shown.count()
    const release = await holdAnswersTo(page, sends)
    await give(page)
    await visit(page, '/admin/staff')
    const loaded = answerThatShowsGifts(page)
    await visit(page, address)
    await loaded
    release()
    await expect(shown).toHaveCount(before + 1)
  })

for (const { name, path, sends, give } of GIFTS)
  test(`gives a ${name} once more only after a question when no answer came`, async ({
    page,
    openAs,
    service,
    problems,
    settled,
  }) => {
    await openAs('Administrator', path.replace(':trader', String(personOf(service, 'Trader').id)))
    await settled()
    const requests = await loseAnswersTo(page, sends)
    const loaded = answerThatShowsGifts(page)
    await give(page)
    await expect(page.getByText('may have been done all the same')).toBeVisible()
    // Until then, another press is only told that the last one is still under way.
    await loaded
    await settled()
    await expect(dialogOf(page)).toHaveCount(0)
    await give(page)
    await page.getByRole('dialog', { name: 'Go on all the same?' }).getByRole('button', { name: 'Cancel' }).click()
    expect(requests.sent).toBe(1)
    problems.splice(0)
  })

test('orders a second server for a user only under another name and after a question when no answer came', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', `/admin/users/${personOf(service, 'Trader').id}`)
  const requests = await loseAnswersTo(page, 'cloudDeploy')
  await deploy('Deploy Order Manager')(page)
  await expect(page.getByText('may have been done all the same')).toBeVisible()
  await expect(dialogOf(page)).toHaveCount(0)

  await page.getByRole('button', { name: 'Deploy Order Manager' }).click()
  await expect(dialogOf(page)).toContainText('is in the list: another server needs another name')
  await dialogOf(page).getByLabel('Instance Name').fill('om-second')
  await dialogOf(page).getByRole('button', { name: 'Deploy', exact: true }).click()
  await page.getByRole('dialog', { name: 'Make another one?' }).getByRole('button', { name: 'Cancel' }).click()
  expect(requests.sent).toBe(1)
  problems.splice(0)
})

const closeOne = (page: Page) => page.getByRole('button', { name: 'Close Trade' }).first().click()
const closeAll = (page: Page) => page.getByRole('button', { name: 'Close All Open' }).click()

/** Faults around the closing of a trade, and how staff try to close the same trade once more. */
const CLOSINGS = [
  { when: 'the list loads anew', waits: '/trades', first: closeOne, then: closeAll },
  { when: 'all are being closed', waits: '/close-trade', first: closeAll, then: closeOne },
  { when: 'its answer is lost', loses: true, breaks: true, first: closeOne, then: closeAll },
  { when: 'the list could not be loaded', breaks: true, first: closeAll, then: closeOne },
]

for (const { when, waits, loses, breaks, first, then } of CLOSINGS)
  test(`closes no test trade twice when ${when}`, async ({ page, openAs, service, problems, settled }) => {
    const { playgrounds, positions } = service.world
    const [position] = [...positions.values()].filter(isOpen)
    if (position) playgrounds.trades.add(position.id)
    await openAs('Administrator', '/admin/trade-manager-playground')
    await expect(page.getByRole('row')).toHaveCount(2)

    let sent = 0
    page.on('request', (request) => (sent += request.url().endsWith('/close-trade') ? 1 : 0))
    if (loses) await loseAnswersTo(page, '/close-trade')
    const release = waits ? await holdAnswersTo(page, waits) : undefined
    if (breaks) service.behave({ fail: { '/v1/admin/trade-manager-playground/trades': { status: 500 } } })
    await first(page)
    if (!waits) await settled()
    await then(page)
    await expect(page.getByText(waits ? 'still under way' : 'could not be loaded. Try again').first()).toBeVisible()
    service.behave()
    release?.()
    if (breaks) await then(page)
    await expect(page.getByRole('row').getByText('Closed', { exact: true })).toBeVisible()
    expect(sent).toBe(1)
    problems.splice(0)
  })

/** Forms with a limit that may be left empty, each with the request that saves it. */
const LIMITED = [
  {
    name: 'discount code',
    path: '/admin/discount-codes',
    sends: 'adminDiscountCodeCreate',
    limit: 'Max redemptions',
    save: 'Create',
    async open(page: Page) {
      await page.getByRole('button', { name: 'Create' }).click()
      await dialogOf(page).getByLabel('Name').fill('Evening offer')
    },
  },
  {
    name: 'plan',
    path: '/admin/plans',
    sends: 'createPlan',
    limit: 'Allowed Lot',
    save: 'Save',
    async open(page: Page) {
      await page.getByRole('button', { name: 'New Plan' }).click()
      await dialogOf(page).getByLabel('Plan Name').fill('Evening plan')
      await dialogOf(page).getByRole('button', { name: 'Bot Config Limits' }).click()
    },
  },
]

for (const { name, path, sends, limit, save, open } of LIMITED)
  test(`saves no ${name} without its limit after a mistyped number`, async ({ page, openAs }) => {
    await openAs('Administrator', path)
    await open(page)
    const dialog = dialogOf(page)
    const field = dialog.getByLabel(limit)
    await field.pressSequentially('50-')
    let sent = 0
    page.on('request', (request) => (sent += request.postData()?.includes(`"${sends}"`) ? 1 : 0))
    // The field is left while the button is held down, and gets the focus back when it holds the form back.
    const press = () => dialog.getByRole('button', { name: save, exact: true }).click({ delay: 100 })
    await press()
    await expect(field).toBeFocused()
    await press()
    await expect(field).toBeFocused()
    await expect(dialog.getByText('Enter a number')).toBeVisible()
    expect(sent).toBe(0)

    // An empty field means that there is no limit.
    await field.press('Backspace')
    await expect(dialog.getByText('Enter a number')).toBeHidden()
    await press()
    await expect(dialog).toHaveCount(0)
    expect(sent).toBe(1)
  })
