import type { Page } from '@playwright/test'
import { dayText, dayNumber } from '../local-service/world/calendar'
import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'
import { watchSteps } from './moves'

test('a new user is shown round once, and again on request', async ({ page, openAs }) => {
  await openAs('New user', '/bots')
  const card = page.getByRole('dialog', { name: 'Tutorial: Your bots' })
  // The tour's card waits for three requests: the seen tours, the setup and the list.
  await expect(card).toContainText('Step 1 of 4')
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('button', { name: 'Next' })).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: 'Skip', exact: true })).toBeFocused()
  await page.getByRole('button', { name: 'Next' }).click()
  await expect(page.getByRole('dialog', { name: 'Tutorial: Create a bot' })).toContainText('Step 2 of 4')
  const known = page.waitForResponse((response) => response.request().postData()?.includes('markUiTourSeen') ?? false)
  await page.keyboard.press('Escape')
  await known

  await page.evaluate(() => localStorage.removeItem('orvixbot.ui_tours_seen'))
  const asked = page.waitForResponse((response) => response.request().postData()?.includes('getUiTourState') ?? false)
  await page.reload()
  await asked
  await page.getByRole('button', { name: 'Help and tutorials' }).click()
  const entry = page.getByRole('button', { name: 'Bots page tour seen' })
  await expect(entry).toBeVisible()
  await expect(card).toBeHidden()
  await entry.click()
  await expect(card).toContainText('Step 1 of 4')
})

test('an administrator asks the assistant, and finds the answer after a reload', async ({ page, openAs, service }) => {
  await openAs('Administrator', '/faq')
  const open = page.getByRole('button', { name: 'Admin AI Helper' })
  await open.click()
  const panel = page.getByRole('dialog', { name: 'Admin AI Helper' })
  // The panel covers the page and keeps the focus.
  const question = panel.getByRole('textbox', { name: 'Question' })
  await expect(question).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(panel.getByRole('button', { name: 'Clear chat' })).toBeFocused()
  await page.keyboard.press('Shift+Tab')
  await expect(question).toBeFocused()
  await question.fill('How many <b>users</b>?')
  await page.keyboard.press('Enter')
  await expect(panel.getByRole('article')).toHaveCount(2)
  await expect(panel.getByRole('article').last()).toContainText(`Users: ${service.world.people.length}`)

  await page.reload()
  await open.click()
  await expect(panel.getByRole('article')).toHaveCount(2)
  await panel.getByRole('button', { name: 'Clear chat' }).click()
  await expect(panel).toContainText('Try asking:')

  const answer = await holdAnswersTo(page, '/ai-chat/ask')
  await panel.getByRole('button', { name: 'How many users' }).click()
  await expect(question).toBeDisabled()
  for (let press = 0; press < 4; press++) await page.keyboard.press('Tab')
  await expect(panel.getByRole('button', { name: 'Clear chat' })).toBeFocused()
  answer()
  await expect(panel.getByRole('article')).toHaveCount(2)
})

test('an answer of the assistant can show text and links, and run or load nothing', async ({ page, openAs }) => {
  const reply = `**Bold** <img src="https://spy.example/1" onerror="document.title=1"> [bad](javascript:alert(1))
[good](https://a.example) ![Scan](https://spy.example/2) <video poster="https://spy.example/3" src="https://spy.example/4">
<table background="https://spy.example/5"><tr><td>Cell</td></tr></table>`
  const loaded: string[] = []
  page.on('request', (request) => request.url().includes('spy.example') && loaded.push(request.url()))
  await page.route('**/ai-chat/ask', (route) => route.fulfill({ json: { data: { reply } } }))
  await openAs('Administrator', '/faq')
  await page.getByRole('button', { name: 'Admin AI Helper' }).click()
  await page.getByRole('textbox', { name: 'Question' }).fill('Hello')
  await page.keyboard.press('Enter')
  const answer = page.getByRole('dialog', { name: 'Admin AI Helper' }).getByRole('article').last()
  await expect(answer.locator('strong')).toHaveText('Bold')
  await expect(answer.getByRole('link', { name: 'good' })).toHaveAttribute('rel', 'noopener noreferrer')
  await expect(answer.getByRole('link', { name: 'Scan' })).toHaveAttribute('href', 'https://spy.example/2')
  await expect(answer.getByRole('cell')).toHaveText('Cell')
  await expect(answer.locator('img, video, [onerror], [background], [href^="javascript"]')).toHaveCount(0)
  expect(loaded).toEqual([])
})

async function openDeletion(page: Page, openAs: (account: 'Administrator', path: string) => Promise<void>) {
  await openAs('Administrator', '/admin/logs')
  await page.getByPlaceholder('Search pages...').fill('maintenance')
  await page.getByRole('button', { name: 'Maintenance Mode' }).click()
  const dialog = page.getByRole('dialog', { name: /Delete Trades/ })
  const pick = async (list: string, name: string) => {
    // While the former list closes, it may take the focus back, and this list closes with it.
    await expect(async () => {
      await dialog.getByRole('combobox', { name: list }).fill('')
      await dialog.getByRole('combobox', { name: list }).fill(name)
      const option = page.getByRole('option', { name })
      // On a busy machine a click may count as failed although it has picked the option. Another would take it off.
      const isPicked = await option.getAttribute('aria-selected', { timeout: 2000 })
      if (isPicked !== 'true') await option.click({ timeout: 2000 })
    }).toPass()
    await page.keyboard.press('Escape')
    await expect(page.getByRole('listbox')).toHaveCount(0)
  }
  return { dialog, pick, remove: dialog.getByRole('button', { name: 'Delete Data' }) }
}

test('deletes what the dialog says, and nothing else', async ({ page, openAs, service, settled }) => {
  const { world } = service
  const [bot] = world.botsOf(11)
  const ofBot = () => [...world.positions.values()].filter((position) => position.bot === bot)
  const day = dayNumber(ofBot()[0]?.openedAt ?? 0)
  const elsewhere = [...world.positions.values()].filter(
    (position) => position.bot !== bot || dayNumber(position.openedAt) !== day,
  )

  const { dialog, pick, remove } = await openDeletion(page, openAs)
  await dialog.getByLabel('Select Date').fill(dayText(day))
  await dialog.getByRole('checkbox', { name: /I understand/ }).click()
  await expect(remove).toBeDisabled()
  await pick('Select Users', 'Meera')
  await expect(dialog).toContainText('Bots: All bots for selected users')
  await pick('Select Bots', bot?.name ?? '')
  await expect(dialog).toContainText('Users: 1 user(s)')
  await expect(dialog).toContainText('Bots: 1 bot(s)')
  const steps = watchSteps(page)
  await expect(remove).toBeEnabled()
  await dialog.getByLabel('Select Date').press('Enter')
  await settled()
  expect(steps).toEqual([])
  await remove.click()
  await expect(dialog).toBeHidden()
  expect(ofBot().filter(({ openedAt }) => dayNumber(openedAt) === day)).toEqual([])
  expect(elsewhere.filter(({ id }) => !world.positions.has(id))).toEqual([])
})

test('deletes everybody\'s data only after "Select All", not when a search leaves only one user', async ({
  page,
  openAs,
  service: { world },
  problems,
}) => {
  const asked: unknown[] = []
  await page.route('**/v1/admin', (route) => {
    const body: unknown = route.request().postDataJSON()
    if (!JSON.stringify(body).includes('deleteTradesAndBotData')) return route.fallback()
    asked.push(body)
    return route.fulfill({ status: 503, json: { message: 'Not now' } })
  })
  const last = world.crowd().at(-1)
  const { dialog, pick, remove } = await openDeletion(page, openAs)
  await dialog.getByLabel('Select Date').fill('2026-01-05')
  await dialog.getByRole('checkbox', { name: /I understand/ }).click()
  await pick('Select Users', last?.email ?? '')
  await remove.click()
  await expect.poll(() => asked).toMatchObject([{ userIds: [last?.id], botIds: 'all' }])

  await dialog.getByRole('button', { name: 'Clear: Select Users' }).click()
  await expect(remove).toBeDisabled()
  await dialog.getByRole('button', { name: 'Select All: Select Users' }).click()
  await expect(dialog).toContainText(`${world.people.length + world.crowd().length} user(s) selected`)
  await expect(dialog).toContainText('Users: All users')
  await remove.click()
  await expect.poll(() => asked.at(-1)).toMatchObject({ userIds: 'all', botIds: 'all' })
  await expect(remove).toBeEnabled()

  await dialog.getByRole('button', { name: 'Select All: Select Bots' }).click()
  await expect(dialog).toContainText('bot(s) selected')
  await dialog.getByRole('button', { name: 'Clear: Select Users' }).click()
  await expect(dialog).not.toContainText('bot(s) selected')
  problems.length = 0
})

test('deletes nothing while a list is missing', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { userList: { status: 500 }, adminBotsList: { status: 500 } } })
  const { dialog, pick, remove } = await openDeletion(page, openAs)
  await dialog.getByLabel('Select Date').fill('2026-01-05')
  await dialog.getByRole('checkbox', { name: /I understand/ }).click()
  await expect(dialog).toContainText('The users could not be loaded')
  await expect(dialog).toContainText('Users: Not loaded')
  await expect(remove).toBeDisabled()

  service.behave({ fail: { adminBotsList: { status: 500 } } })
  await dialog.getByRole('button', { name: 'Try again' }).click()
  await pick('Select Users', 'Meera')
  await expect(dialog).toContainText('The bots of these users could not be loaded')
  await expect(dialog).toContainText('Bots: Not loaded')
  await expect(remove).toBeDisabled()

  service.behave()
  await dialog.getByRole('button', { name: 'Try again' }).click()
  await expect(remove).toBeEnabled()
  problems.length = 0
})
