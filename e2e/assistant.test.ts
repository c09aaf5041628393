import { addAiMessage } from '../local-service/world/userAiChat'
import { expect, personOf, test } from './fixtures'
import { visit } from './moves'

test('the assistant answers over the channel, and older messages leave the reader in place', async ({
  page,
  openAs,
  service,
}) => {
  const { id } = personOf(service, 'Trader')
  for (let count = 1; count <= 30; count++)
    addAiMessage(service.world, id, count % 2 ? 'user' : 'assistant', `Message ${count}\n\nwith\n\nsome\n\nlines`)
  await openAs('Trader', '/ai-helper')
  const messages = page.getByRole('log').getByRole('article')
  await expect(messages).toHaveCount(5)
  await expect(messages.last()).toBeInViewport()

  const first = page.getByRole('article').filter({ hasText: 'Message 26' })
  // Measured in the same moment as the scrolling: older messages may arrive within a frame.
  const top = await first.evaluate((message) => {
    message.closest('[role="log"]')?.scrollTo(0, 20)
    return message.getBoundingClientRect().y
  })
  await expect(messages).toHaveCount(25)
  await expect.poll(async () => Math.abs(((await first.boundingBox())?.y ?? NaN) - top)).toBeLessThan(1)

  const field = page.getByRole('textbox', { name: 'Message' })
  await field.fill('How are my bots?')
  const accepted = page.waitForResponse('**/ai-chat/ask')
  await field.press('Enter')
  await expect(messages.last()).toContainText('How are my bots?')
  await expect(field).toBeDisabled()
  await accepted
  addAiMessage(service.world, id, 'assistant', 'All **well**.')
  await expect(messages.last()).toContainText('All well.')
  await expect(field).toBeFocused()
})

test('a question that failed outlives a reload, and the next one waits for its answer', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { id } = personOf(service, 'Trader')
  service.behave({ fail: { '/v1/ai-chat/ask': { status: 503, body: { message: 'Not now' } } } })
  await openAs('Trader', '/ai-helper')
  const field = page.getByRole('textbox', { name: 'Message' })
  const messages = page.getByRole('log').getByRole('article')
  await field.fill('Lower my budget')
  await field.press('Enter')
  await expect(messages.last()).toContainText('currently unavailable')

  service.behave()
  await field.fill('How are my bots?')
  const accepted = page.waitForResponse('**/ai-chat/ask')
  await field.press('Enter')
  await expect(page.getByText('Processing', { exact: true })).toBeVisible()
  await accepted
  addAiMessage(service.world, id, 'assistant', 'All well.')
  await expect(messages.last()).toContainText('All well.')
  await page.reload()
  await expect(messages).toHaveCount(4)
  await expect(messages.first()).toContainText('Lower my budget')
  await expect(field).toBeEnabled()
  problems.length = 0
})

test('a history that failed to load says so and loads again, and an awaited answer still comes', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { id } = personOf(service, 'Trader')
  addAiMessage(service.world, id, 'assistant', 'Welcome back.')
  const fail = { '/v1/ai-chat/history': { status: 503 } }
  service.behave({ fail })
  await openAs('Trader', '/ai-helper')
  const failure = page.getByRole('alert').filter({ hasText: 'The conversation could not be loaded' })
  await expect(failure).toBeVisible()
  await expect(page.getByText('How can I help you today?')).toHaveCount(0)
  service.behave()
  await failure.getByRole('button', { name: 'Try again' }).click()
  const messages = page.getByRole('log').getByRole('article')
  await expect(messages.last()).toContainText('Welcome back.')

  const field = page.getByRole('textbox', { name: 'Message' })
  await field.fill('How are my bots?')
  const accepted = page.waitForResponse('**/ai-chat/ask')
  await field.press('Enter')
  await accepted
  await visit(page, '/faq')
  service.behave({ fail })
  await visit(page, '/ai-helper')
  await expect(failure).toBeVisible()
  await expect(page.getByText('Processing', { exact: true })).toBeVisible()
  service.behave()
  addAiMessage(service.world, id, 'assistant', 'All well.')
  await expect(messages.last()).toContainText('All well.')
  await expect(field).toBeEnabled()
  problems.length = 0
})
