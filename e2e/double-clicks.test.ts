import type { Locator, Page } from '@playwright/test'
import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'
import { visit, watchSteps } from './moves'

async function middleOf(button: Locator): Promise<[number, number]> {
  await button.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await button.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  return [x + width / 2, y + height / 2]
}

/** Two clicks of a mouse in one place, as far apart as a person's. */
const pressTwice = async (page: Page, button: Locator) =>
  page.mouse.dblclick(...(await middleOf(button)), { delay: 80 })

/** Two clicks without a pause, however busy the machine is. */
async function pressTwiceAtOnce({ mouse }: Page, button: Locator): Promise<void> {
  await mouse.move(...(await middleOf(button)))
  await Promise.all([1, 2].flatMap((clickCount) => [mouse.down({ clickCount }), mouse.up({ clickCount })]))
}

/** Each line names a screen, its button, and the one request that may follow. A button that asks first sends none. */
const STEPS: [string, string | RegExp, string[]][] = [
  ['/admin/bots', 'Stop bot', ['updateUserBot']],
  ['/admin/schedule-manager', /^Run now/, ['run']],
  ['/admin/notifications', /Republish/, ['republish']],
  ['/admin/open-session-analysis', /Generate Today/, ['run']],
  ['/admin/market-feed-manager', 'Stop', ['stop']],
  ['/admin/plans', 'Deactivate', ['updatePlan']],
  ['/admin/commands', /Remove All Trades/, []],
]

test('staff who press twice take one step, and answer no question unread', async ({ page, openAs, settled }) => {
  await openAs('Administrator', '/admin/users')
  const steps = watchSteps(page)
  for (const [path, name, expected] of STEPS) {
    await visit(page, path)
    const button = page.getByRole('main').getByRole('button', { name }).first()
    await expect(button).toBeVisible()
    await settled()
    steps.length = 0
    await pressTwice(page, button)
    await settled()
    expect.soft(steps, path).toEqual(expected)
  }
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('two fast clicks turn two pages, however far below the first row', async ({ page, openAs, settled }) => {
  await openAs('Administrator', '/admin/users')
  const next = page.getByRole('button', { name: 'Next page' })
  await expect(next).toBeVisible()
  await settled()
  const answer = await holdAnswersTo(page, 'userList')
  await pressTwiceAtOnce(page, next)
  await expect(page.getByRole('button', { name: '3', exact: true })).toHaveAttribute('aria-current', 'page')
  answer()
  await expect(page.getByRole('columnheader', { name: 'User' })).toBeInViewport()
})

test('a click that lands while the list moves up does not decide about another user', async ({
  page,
  openAs,
  service,
  settled,
}) => {
  const waiting = () => service.world.crowd().filter(({ approval }) => approval === 'pending').length
  const before = waiting()
  await openAs('Administrator', '/admin/user-approvals')
  const approve = page.getByRole('button', { name: 'Approve' })
  await expect(approve.first()).toBeVisible()
  await settled()
  const secondClick = page.evaluate(() => {
    const find = () => document.querySelector('tbody tr:nth-child(2) button')
    const aimedAt = find()
    return new Promise<void>((resolve) => {
      const watcher = new MutationObserver(() => {
        const button = find()
        if (!button || button === aimedAt) return
        watcher.disconnect()
        button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
        resolve()
      })
      watcher.observe(document, { childList: true, subtree: true })
    })
  })
  await approve.first().click()
  await secondClick
  await settled()
  expect(waiting()).toBe(before - 1)
})

test('a bot picked by a double click or a held Enter stays picked where none picked means all', async ({
  page,
  openAs,
}) => {
  await openAs('Administrator', '/admin/users/11')
  await page.getByRole('button', { name: 'Delete by Date' }).click()
  const bots = page.getByRole('combobox', { name: /Select Bots/ })
  await bots.click()
  const option = page.getByRole('option').first()
  await pressTwice(page, option)
  await expect(option).toHaveAttribute('aria-selected', 'true')
  await option.click()
  await expect(option).toHaveAttribute('aria-selected', 'false')

  await bots.press('ArrowDown')
  await page.keyboard.down('Enter')
  await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await expect(page.getByRole('option', { selected: true })).toHaveCount(1)
})

test('a press on the button of a row opens no row, even when the sign that was pressed is gone at once', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Administrator', '/admin/bots')
  const stop = page.getByRole('main').getByRole('button', { name: 'Stop bot' }).first()
  await stop.evaluate((button) => button.addEventListener('click', ({ target }) => (target as Element).remove()))
  const steps = watchSteps(page)
  await stop.locator('.q-icon').click()
  await settled()
  expect(steps).toEqual(['updateUserBot'])
  await expect(page).toHaveURL('/admin/bots')
})

test('a press counts although the spinner that it hits fades away before the release', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Trader', '/service-status')
  // The spinner is there at once, and goes slowly.
  const fade = (step: string, style: string) => `.q-btn > .q-transition--fade-${step}-active { ${style} !important }`
  await page.addStyleTag({ content: fade('enter', 'transition: none') + fade('leave', 'transition-duration: 1s') })
  const refresh = page.getByRole('button', { name: 'Refresh' })
  await refresh.click()
  await settled()
  const asked = page.waitForRequest('**/api/v1/service-status')
  await refresh.click({ delay: 1200 })
  await asked
})
