import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'
import { visit } from './moves'

test('a late answer to one notice changes neither the next notice nor its recipients', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/notifications')
  await page.getByRole('combobox', { name: 'Target' }).click()
  await page.getByRole('option', { name: 'Specific Users' }).click()
  await page.getByRole('combobox', { name: 'Select Users' }).fill('Meera Kulkarni')
  await page.getByRole('option', { name: 'Meera Kulkarni' }).click()
  await page.getByLabel('Title').fill('Your call')
  await page.getByLabel('Message').fill('We will ring you at ten.')
  const answer = await holdAnswersTo(page, '/notifications/users')
  await page.getByRole('button', { name: 'Send Notification' }).click()

  await visit(page, '/admin/users')
  await visit(page, '/admin/notifications')
  await expect(page.getByText('It is still being sent.')).toBeVisible()
  await page.getByLabel('Message').fill('We will ring you at eleven.')
  answer()
  await expect(page.getByText('Notification sent to 1 user(s)')).toBeVisible()
  await expect(page.getByText(/^Meera Kulkarni/)).toBeVisible()
  await expect(page.getByLabel('Title')).toHaveValue('Your call')
  await expect(page.getByText('This will reach every user at once.')).toHaveCount(0)
})

test('a reply to one conversation never goes to another, whenever it fails', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const talk = service.world.conversations.find(({ userId }) => userId === personOf(service, 'Trader').id)
  const path = `/v1/admin/support/conversations/${talk?.id}/messages`
  let refuse = (): void => undefined
  const isPressed = new Promise<void>((resolve) => (refuse = resolve))
  await page.route(`**${path}`, async (route) => {
    await isPressed
    await route.fulfill({ status: 422, json: {} })
  })
  await openAs('Administrator', `/admin/support/${talk?.id}`)
  const field = page.getByRole('textbox', { name: /^Reply to/ })
  await field.fill('For Meera alone')
  await field.press('Enter')
  await expect(page.getByText('Sending…')).toBeVisible()

  const cards = page.getByRole('region', { name: 'Conversations' }).getByRole('listitem').getByRole('button')
  await cards.first().click()
  await expect(page.getByText('Sending…')).toHaveCount(0)
  await field.fill('For somebody else')
  refuse()
  await expect(page.getByText('Failed to send reply')).toBeVisible()
  await expect(field).toHaveValue('For somebody else')

  await page.route(/\/support\/conversations\/\d+$/, (route) => route.fulfill({ status: 500, json: {} }))
  await cards.nth(1).click()
  await expect(page.getByText("can't be answered until then")).toBeVisible()
  await field.fill('Into the dark')
  await expect(page.getByRole('button', { name: 'Send reply' })).toBeDisabled()

  await page.unrouteAll()
  await page.goto(`/admin/support/${talk?.id}`)
  await expect(field).toHaveValue('For Meera alone')
  problems.length = 0
})

test('a message without an answer leaves its field once it is seen in the conversation', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const talk = service.world.conversations.find(({ userId }) => userId === personOf(service, 'Trader').id)
  const messages = page.getByRole('log').getByRole('article')
  const showTalk = await holdAnswersTo(page, `/support/conversations/${talk?.id}`)
  await page.route('**/messages', async (route) => {
    showTalk()
    await expect(messages.nth(1)).toBeVisible()
    await route.fetch()
    await route.abort()
  })
  const field = page.getByRole('textbox', { name: 'Type a message' })
  const send = async (text: string) => {
    await field.fill(text)
    await field.press('Enter')
    await expect(page.getByText('may have been sent all the same')).toBeVisible()
    await expect(field).toHaveValue('')
  }
  // This one is sent before the conversation has loaded.
  await openAs('Trader', `/support/${talk?.id}`)
  await send('Good morning,\n\ndid you get this?')
  await page.reload()
  await expect(messages.filter({ hasText: 'did you get this?' })).toHaveCount(1)
  await send('Is anybody there?')
  problems.length = 0
})

test('a text that staff write comes back only for its author, and a dialog asks before it is discarded', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/notifications')
  const title = page.getByLabel('Title')
  await title.fill('Service tonight')
  await page.goto('/admin/feature-requests')
  await page.getByRole('button', { name: 'New Request' }).click()
  const wish = page.getByRole('dialog').getByLabel('Title *')
  await wish.fill('Alerts by phone')
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Go on writing' }).click()
  await expect(wish).toHaveValue('Alerts by phone')

  // Ends the session. The same person then signs in again.
  service.sessions.revokeAll(personOf(service, 'Administrator').id)
  const signIn = async (email: string, password: string) => {
    await page.getByLabel('Email').fill(email)
    await page.getByLabel('Password', { exact: true }).fill(password)
    await page.keyboard.press('Enter')
  }
  await page.reload()
  await signIn('admin@orvixbot.example', 'admin-demo')
  await expect(page).toHaveURL('/admin/feature-requests')
  await page.getByRole('button', { name: 'New Request' }).click()
  await expect(wish).toHaveValue('Alerts by phone')
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  await page.getByRole('button', { name: 'New Request' }).click()
  await expect(wish).toHaveValue('')

  await page.goto('/admin/notifications')
  await expect(title).toHaveValue('Service tonight')
  await page.goto('/logout')
  await signIn('admin@orvixbot.example', 'admin-demo')
  await expect(page).toHaveURL('/dashboard')
  await page.goto('/admin/notifications')
  await expect(title).toHaveValue('')
  problems.length = 0
})

test('Enter publishes nothing, and a campaign that has gone out is sent again only after a question', async ({
  page,
  openAs,
  service,
}) => {
  const sent: string[] = []
  page.on('request', (request) => {
    if (request.method() !== 'GET') sent.push(new URL(request.url()).pathname)
  })
  await openAs('Administrator', '/admin/notifications')
  await page.getByLabel('Message').fill('We rest from ten to eleven.')
  await page.getByLabel('Title').fill('Service tonight')
  await page.getByLabel('Title').press('Enter')

  const { id, name } = personOf(service, 'Trader')
  await page.goto(`/admin/support?action=new&userId=${id}`)
  const dialog = page.getByRole('dialog', { name: 'New Support Chat' })
  await expect(dialog.getByRole('combobox')).toHaveValue(new RegExp(name))
  await dialog.getByLabel('Subject').fill('Your bot')
  await dialog.getByLabel('Subject').press('Enter')
  await dialog.getByRole('button', { name: 'Start Chat' }).click()
  await expect(page.getByText('Chat started')).toBeVisible()

  await page.goto('/admin/campaigns')
  await page
    .getByRole('row', { name: /completed/ })
    .getByRole('link', { name: 'View / Edit' })
    .click()
  await page.getByLabel('Subject').press('Enter')
  await page.getByRole('dialog', { name: 'Send Again' }).getByRole('button', { name: 'Cancel' }).click()
  // The kit takes the focus from a field to the form's button, whose form rests while the question is open.
  await expect(page.getByRole('button', { name: 'Update & Schedule' })).toBeFocused()
  const isNews = (path: string) => /notifications|campaigns|support.conversations/.test(path)
  expect(sent.filter(isNews)).toEqual(['/api/v1/admin/support/conversations'])
})

test('a time is typed digit by digit, and a half typed one changes nothing', async ({ page, openAs, service }) => {
  const post = service.world.blogPosts.find(({ published_at }) => published_at)
  await openAs('Administrator', `/admin/blog/${post?.id}`)
  const time = page.getByLabel('Published at')
  await time.focus()
  await page.keyboard.type('0304')
  await expect(time).toHaveValue(/-03-04T/)
  await page.keyboard.press('Backspace')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByText('Enter the whole date and time')).toBeVisible()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await expect(page).toHaveURL('/admin/blog')
  await page.goBack()
  await expect(time).toHaveValue(/-03-04T/)
  await page.getByRole('button', { name: 'Discard it' }).click()
  await expect(time).not.toHaveValue(/-03-04T/)

  // The field still has the focus when its screen goes.
  const untouched = await time.inputValue()
  await time.focus()
  await visit(page, '/admin/commands')
  await expect(time).toHaveCount(0)
  await page.goBack()
  await expect(time).toHaveValue(untouched)
  await expect(page.getByRole('button', { name: 'Discard it' })).toHaveCount(0)
})

test('a dialog sends no slip, stays as it was sent until the answer, and gives the focus back after a refusal', async ({
  page,
  openAs,
  problems,
}) => {
  await openAs('Administrator', '/admin/feature-requests')
  await page.getByRole('button', { name: 'New Request' }).click()
  const dialog = page.getByRole('dialog')
  const title = dialog.getByLabel('Title *')
  await dialog.getByLabel('Description *').fill('Ring me up')
  await title.fill('Alerts')
  await dialog.getByLabel('Trade ID').pressSequentially('29-')
  await dialog.getByRole('button', { name: 'Create Request' }).click()
  await expect(page.getByText('Enter numbers as the trade ID and the bot ID')).toBeVisible()

  await dialog.getByLabel('Trade ID').fill('29')
  let refuse = (): void => undefined
  const isRefused = new Promise<void>((resolve) => (refuse = resolve))
  await page.route('**/feature-requests', async (route) => {
    await isRefused
    await route.fulfill({ status: 422, json: {} })
  })
  await title.press('Enter')
  await expect(title).not.toBeFocused()
  await page.keyboard.type('!')
  // The keyboard doesn't get to the page behind the dialog.
  for (let presses = 0; presses < 4; presses++) {
    await page.keyboard.press('Tab')
    await expect(page.locator('#app :focus')).toHaveCount(0)
  }
  refuse()
  await expect(title).toBeFocused()
  await expect(title).toHaveValue('Alerts')
  problems.length = 0
})

test('a bot that is being set up is still there after going elsewhere and after the session ended', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/bots/create')
  const name = page.getByLabel('Bot name')
  await name.fill('Calm Morning 1')
  const index = page.getByRole('button', { name: /^Nifty 50/ })
  await index.click()
  await expect(index).toHaveAttribute('aria-pressed', 'false')
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByLabel('Capital per trade').fill('12000')
  await page.getByRole('link', { name: 'Documentation' }).first().click()
  await expect(page).toHaveURL('/documentation')
  await page.goBack()
  await expect(page.getByText('What you had written here is back.')).toBeVisible()
  await expect(name).toHaveValue('Calm Morning 1')

  service.sessions.revokeAll(personOf(service, 'Trader').id)
  await page.reload()
  await page.getByLabel('Email').fill('trader@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('trader-demo')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/bots/create')
  await expect(index).toHaveAttribute('aria-pressed', 'false')
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByLabel('Capital per trade')).toHaveValue('12000')

  const cancel = page.getByRole('button', { name: 'Cancel and go back' })
  await cancel.click()
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  await expect(page).toHaveURL('/bots')
  await page.goto('/bots/create')
  await expect(index).toHaveAttribute('aria-pressed', 'true')
  await expect(name).toHaveValue('')
  problems.length = 0
})

test('a user who leaves for the staff area is asked once about text that would be lost', async ({ page, openAs }) => {
  await openAs('Administrator', '/account/demate-accounts')
  await page.getByRole('button', { name: 'Connect Broker Account' }).first().click()
  await page
    .getByRole('dialog')
    .getByLabel(/^API Secret/)
    .fill('my-secret-1')
  const arrival = visit(page, '/admin/users')
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  expect(await arrival).toBe('/admin/users')
})

test('credentials of a broker are stored nowhere, so leaving them asks first', async ({ page, openAs }) => {
  await openAs('New trader', '/account/demate-accounts')
  await page.getByRole('link', { name: 'Dashboard' }).first().click()
  await expect(page).toHaveURL('/dashboard')
  await page.goBack()
  await page.getByRole('button', { name: 'Connect Broker Account' }).first().click()
  const secret = page.getByRole('dialog').getByLabel('API Secret *')
  await secret.fill('my-secret-1')
  await page.evaluate(() => history.forward())
  await page.getByRole('button', { name: 'Go on writing' }).click()
  await expect(secret).toHaveValue('my-secret-1')
  const stored = await page.evaluate(() => JSON.stringify([{ ...sessionStorage }, { ...localStorage }]))
  expect(stored).not.toContain('my-secret-1')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  await expect(secret).toHaveCount(0)
})

test('changed preferences are lost only after a question, and others without one', async ({ page, openAs }) => {
  await openAs('Trader', '/profile?tab=preferences')
  const telegram = page.getByRole('switch', { name: 'Telegram Notifications' })
  await telegram.click()
  await page.getByRole('link', { name: 'Dashboard' }).first().click()
  await page.getByRole('button', { name: 'Go on writing' }).click()
  await expect(page).toHaveURL(/profile/)
  await telegram.click()
  await page.getByRole('link', { name: 'Dashboard' }).first().click()
  await expect(page).toHaveURL('/dashboard')

  await page.goBack()
  await telegram.click()
  await page.getByRole('button', { name: 'Log out' }).click()
  const question = page.getByRole('dialog', { name: 'Log Out' })
  await expect(question).toContainText('What you have changed here has not been saved.')
  await question.getByRole('button', { name: 'OK' }).click()
  await expect(page).toHaveURL('/login')
})
