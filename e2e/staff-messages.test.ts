import { expect, hearsNotifications, test } from './fixtures'

test('a published notice reaches who is signed in at once', async ({ page, openAs }) => {
  const joined = hearsNotifications(page, 2)
  await openAs('Administrator', '/admin/notifications')
  await joined
  const bell = page.getByRole('link', { name: /^Notifications/ }).first()
  await expect(bell).toHaveAccessibleName('Notifications')
  await page.getByLabel('Title').fill('Service tonight')
  await page.getByLabel('Message').fill('We rest from ten to eleven.')
  await page.getByRole('button', { name: 'Send Notification' }).click()
  await expect(page.getByText('Notification sent to all users')).toBeVisible()
  await expect(bell).toHaveAccessibleName('Notifications, 1 unread')
  await expect(page.getByLabel('Recent announcements').getByText('Service tonight')).toBeVisible()
  await expect(page.getByLabel('Title')).toHaveValue('')
  await expect(page.getByText('Title is required')).toBeHidden()
})

test('a mail to all leaves only by its button, and never a second time unasked', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const path = '/v1/admin/email/send-bulk'
  let sent = 0
  page.on('request', (request) => (sent += Number(request.url().endsWith(path))))
  await openAs('Administrator', '/admin/emails')
  await page.getByRole('button', { name: 'All users' }).click()
  const subject = page.getByLabel('Subject')
  await page.getByLabel('Message').fill('We rest from ten to eleven.')
  await subject.fill('Service tonight')
  await subject.press('Enter')

  service.behave({ fail: { [path]: { status: 504 } } })
  const send = page.getByRole('button', { name: 'Send to all users' })
  await send.click()
  await expect(page.getByRole('alert')).toContainText('may have been sent all the same')
  await expect(subject).toHaveValue('Service tonight')
  expect(sent).toBe(1)
  expect(problems.splice(0).join()).toContain('504')

  service.behave()
  await send.click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(sent).toBe(1)
  await send.click()
  await page.getByRole('button', { name: 'Send again' }).click()
  await expect(page.getByText(/^Email queued for \d+ recipients/)).toBeVisible()
  expect(sent).toBe(2)
  await expect(subject).toHaveValue('')

  await page.goto('/admin/email-logs')
  await expect(page.getByRole('row', { name: /staff_mail/ }).first()).toBeVisible()
})

test('a mail goes to whom the field names: typing over the recipient takes him away', async ({ page, openAs }) => {
  const sent: unknown[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/v1/admin/email/send')) sent.push(request.postDataJSON())
  })
  await openAs('Administrator', '/admin/emails')
  await page.getByLabel('Subject').fill('Your call')
  await page.getByLabel('Message').fill('We will ring you at ten.')
  const recipient = page.getByRole('combobox', { name: 'Recipient user' })
  const send = page.getByRole('button', { name: 'Send email' })
  await recipient.fill('sana sharma')
  await page.getByRole('option').last().click()
  await expect(recipient).toHaveValue(/^Sana Sharma \(sana\.sharma\.\d+@/)
  await expect(send).toBeEnabled()

  await recipient.fill('Meera')
  await expect(send).toBeDisabled()
  await recipient.press('Enter')
  await page.getByLabel('Subject').click()
  await expect(recipient).toHaveValue('')
  await expect(send).toBeDisabled()
  expect(sent).toEqual([])

  await recipient.fill('Meera')
  await recipient.press('ArrowDown')
  await recipient.press('Enter')
  await expect(recipient).toHaveValue('Meera Kulkarni')
  await send.click()
  await expect(page.getByText('Email sent successfully')).toBeVisible()
  expect(sent).toMatchObject([{ user_id: 11 }])
})
