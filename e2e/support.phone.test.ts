import { addMessage, SUPPORT_TEAM } from '../local-service/world/support'
import { expect, test } from './fixtures'

test('a new user asks for help on the phone, gets an answer without a reload and comes back to the list', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('New user', '/support')
  await page.getByRole('button', { name: /^Trading hours/ }).tap()
  const messages = page.getByRole('log', { name: 'Messages' })
  await expect(messages.getByRole('article')).toContainText('What are the trading hours?')

  const field = page.getByRole('textbox', { name: 'Type a message' })
  await field.fill('And on Saturdays?')
  await page.locator('input[type=file]').setInputFiles('public/logo.svg')
  await page.getByRole('button', { name: 'Send message' }).tap()
  await expect(page.getByRole('alert')).toContainText('Files of this type are not taken.')
  problems.length = 0
  await page.getByRole('button', { name: 'Remove logo.svg' }).tap()
  await field.tap()
  await page.getByRole('button', { name: 'Send message' }).tap()
  await expect(messages.getByRole('article')).toHaveCount(2)
  await expect(field).toHaveValue('')
  // The keyboard stays open, and the pressed button lies above it.
  await expect(field).toBeFocused()
  await page.setViewportSize({ width: 390, height: 420 })
  await expect(page.getByRole('button', { name: 'Send message' })).toBeInViewport({ ratio: 1 })
  await expect(messages.getByRole('article').last()).toBeInViewport()

  await expect(messages.getByText('Sending…')).toHaveCount(0)
  const [talk] = service.world.conversations
  if (talk) addMessage(service.world, talk, SUPPORT_TEAM, { message: 'No, on **trading days** alone.' })
  await expect(messages.getByText('trading days').last()).toBeInViewport()
  await page.setViewportSize({ width: 390, height: 844 })

  // Enough messages for a long conversation, of which older ones load while the reader scrolls up.
  for (let count = 1; talk && count <= 80; count++)
    addMessage(service.world, talk, SUPPORT_TEAM, { message: `Line ${count}` })
  await expect(messages.getByText('Line 80')).toBeInViewport()
  await messages.evaluate((log) => (log.scrollTop = 0))
  await expect(messages.getByText('What are the trading hours?')).toBeAttached()
  await expect(messages.getByText('Line 21', { exact: true })).toBeInViewport()

  await page.getByRole('button', { name: 'Back to conversations' }).tap()
  await expect(page).toHaveURL('/support')
  await expect(page.getByRole('button', { name: `Conversation ${talk?.id}, Awaiting you` })).toBeVisible()
  await expect(page.getByRole('button', { name: 'New conversation' })).toBeDisabled()
})

test.describe('in Firefox', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Android 14; Mobile; rv:145.0) Gecko/145.0 Firefox/145.0' })

  test('a message is sent whole while the keyboard still composes its last word', async ({ page, openAs, service }) => {
    await openAs('New user', '/support')
    await page.getByRole('button', { name: /^Trading hours/ }).tap()
    const field = page.getByRole('textbox', { name: 'Type a message' })
    const keyboard = await page.context().newCDPSession(page)
    for (const message of ["Please don't", 'नमस्ते']) {
      await field.tap()
      for (let end = 1; end <= message.length; end++)
        await keyboard.send('Input.imeSetComposition', {
          text: message.slice(0, end),
          selectionStart: end,
          selectionEnd: end,
        })
      // The button may only wake up under the finger.
      await page.getByRole('button', { name: 'Send message' }).tap({ force: true })
      await expect.poll(() => service.world.conversations[0]?.messages.at(-1)?.message).toBe(message)
      await expect(field).toHaveValue('')
      await expect(page.getByText('Sending…')).toHaveCount(0)
    }
  })
})
