import { addMessage } from '../local-service/world/support'
import { expect, passTime, personOf, test } from './fixtures'

test('staff see who waits, answer with a button and a file while the user types, and act as the user and come back', async ({
  page,
  openAs,
  service,
}) => {
  const trader = personOf(service, 'Trader')
  const talk = service.world.conversations.find(({ userId, status }) => userId === trader.id && status !== 'closed')
  await openAs('Administrator', `/admin/support/${talk?.id}`)
  const card = page.getByRole('listitem').filter({ hasText: talk?.subject })
  await expect(card).toContainText(/Waiting.*1\dm/)

  const messages = page.getByRole('log', { name: 'Messages' })
  const field = page.getByRole('textbox', { name: `Reply to ${trader.name}` })
  await expect(field).toBeFocused()
  const addButtons = page.getByRole('button', { name: 'Add reply buttons' })
  await addButtons.click()
  await page.getByRole('button', { name: 'Add row' }).click()
  await page.getByRole('button', { name: 'Remove button' }).click()
  await expect(addButtons).toHaveAttribute('aria-expanded', 'false')
  await addButtons.click()
  await page.getByRole('button', { name: 'Add row' }).click()
  await page.getByPlaceholder('Button text').fill('Show me')
  await page.getByPlaceholder('callback_key').fill('show')
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'steps.txt', mimeType: 'text/plain', buffer: Buffer.from('1') })
  await field.fill('It keeps its **open trades**.')
  await field.press('Enter')
  const reply = messages.getByRole('article').last()
  await expect(reply).toContainText('You')
  await expect(reply.getByRole('link', { name: 'steps.txt' })).toBeVisible()
  await expect(reply.getByText('Show me')).toBeVisible()
  await expect(card).toContainText(/Replied.*(now|\dm)/)

  // The user's answer comes over the live line, which may open later than the screen has loaded.
  await expect(messages.getByText('Sending…')).toHaveCount(0)
  await expect.poll(() => service.world.isHeardTogether([`private-support.conversation.${talk?.id}`])).toBe(true)
  await field.fill('One more thing')
  passTime(2)
  await expect(messages.getByText('Typing…')).toBeVisible()
  passTime(3)
  await expect(reply).toContainText('User')
  await expect(messages.getByText('Typing…')).toHaveCount(0)
  await expect(card).toContainText('Waiting')
  await expect(field).toHaveValue('One more thing')

  await page.getByRole('button', { name: `Login as ${trader.name}` }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page).toHaveURL('/dashboard')
  await expect(page.getByText(`Logged in as ${trader.name}`)).toBeVisible()

  await page.getByRole('button', { name: 'Exit Impersonation' }).click()
  await page.getByRole('button', { name: 'Return to Admin' }).click()
  await expect(page.getByText('Returned to admin account')).toBeVisible()
  await expect(page.getByRole('main').getByRole('row').nth(1)).toContainText('@')
})

test('links in a message lead to screens and whole addresses only, and never to the sign-out', async ({
  page,
  openAs,
  service: { world },
}) => {
  const talk = world.conversations.find(({ status }) => status !== 'closed')
  if (!talk) throw new Error('Nobody waits')
  const links = '[a](/logout) [b](//else.example) [c](../logout) [d](/bots/3) [e](https://else.example/)'
  addMessage(world, talk, talk.userId, { message: links })
  await openAs('Administrator', `/admin/support/${talk.id}`)
  const message = page.getByRole('log', { name: 'Messages' }).getByRole('article').last()
  await expect(message).toContainText('a b c d e')
  expect(await message.locator('a[href]').evaluateAll((all) => all.map((a) => a.getAttribute('href')))).toEqual([
    '/bots/3',
    'https://else.example/',
  ])
})

test('a refused reply shows that a colleague has closed the conversation, and its text stays', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const talk = service.world.conversations.find(({ status }) => status !== 'closed')
  if (!talk) throw new Error('Nobody waits')
  await openAs('Administrator', `/admin/support/${talk.id}`)
  const field = page.getByRole('textbox', { name: /^Reply to/ })
  await field.fill('One more thing')
  await page.route('**/messages', (route) => {
    talk.status = 'closed'
    return route.fallback()
  })
  await field.press('Enter')
  await expect(page.getByText('Failed to send reply')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Close conversation' })).toHaveCount(0)
  await expect(field).toBeDisabled()
  await expect(field).toHaveValue('One more thing')
  problems.length = 0
})

test('the chosen conversation stays open after the device has slept', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Administrator', '/admin/support')
  const card = page.getByRole('region', { name: 'Conversations' }).getByRole('listitem').getByRole('button').nth(2)
  await card.click()
  const name = page.getByRole('heading', { level: 2 }).first()
  await expect(name).toBeVisible()
  const chosen = await name.innerText()
  await settled()
  const listed = page.waitForResponse(/\/support\/conversations$/)
  await page.clock.fastForward('10:00')
  await listed
  await expect(name).toHaveText(chosen)
  await expect(page.getByRole('textbox', { name: `Reply to ${chosen}` })).toBeVisible()
})

test('a half-written new chat keeps its recipient after a reload of the page', async ({
  page,
  openAs,
  service: { world },
}) => {
  const last = world.crowd().at(-1)
  const dialog = page.getByRole('dialog', { name: 'New Support Chat' })
  const begin = () => page.getByRole('button', { name: 'New Chat' }).first().click()
  await openAs('Administrator', '/admin/support-dashboard')
  await begin()
  const user = dialog.getByRole('combobox')
  await user.fill(last?.email ?? '')
  await page.getByRole('option').click()
  await dialog.getByLabel('Message').fill('We will ring you at ten.')
  const chosen = await user.inputValue()
  await page.reload()
  await begin()
  await expect(user).toHaveValue(chosen)
  await expect(dialog.getByLabel('Message')).toHaveValue('We will ring you at ten.')
  await expect(dialog.getByRole('button', { name: 'Start Chat' })).toBeEnabled()
})
