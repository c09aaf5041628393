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
