import { holdAnswersTo } from './answers'
import { expect, personOf, test } from './fixtures'

test('signs another device out', async ({ page, openAs }) => {
  await openAs('Trader', '/profile?tab=devices')
  const devices = page.getByRole('tabpanel', { name: 'Devices' }).getByRole('listitem')
  await expect(devices.first()).toContainText('This Device')

  const phone = devices.filter({ hasText: 'Orvix Bot app on Android' })
  await expect(phone).toContainText('Last used: 2 hours ago')
  await phone.getByRole('button', { name: 'Revoke this device' }).click()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await expect(page.getByText('Device revoked successfully')).toBeVisible()
  await expect(phone).toHaveCount(0)
})

test('changes password and preferences, and keeps what was typed when the service fails', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const person = personOf(service, 'Trader')
  await openAs('Trader', '/profile?tab=security')
  await page.getByLabel('Current Password').fill('wrong')
  await page.getByLabel('New Password', { exact: true }).fill('a new secret')
  await page.getByLabel('Confirm New Password').fill('a new secre')
  await page.getByRole('button', { name: 'Update password' }).click()
  await expect(page.getByText('Passwords do not match')).toBeVisible()

  await page.getByLabel('Confirm New Password').fill('a new secret')
  await page.getByRole('button', { name: 'Update password' }).click()
  await expect(page.getByText('The current password is incorrect.')).toBeVisible()
  await expect(page.getByLabel('New Password', { exact: true })).toHaveValue('a new secret')

  await page.getByLabel('Current Password').fill('trader-demo')
  await page.getByRole('button', { name: 'Update password' }).click()
  await expect(page.getByText('Password changed successfully')).toBeVisible()
  await expect(page.getByLabel('Current Password')).toHaveValue('')
  await expect(page.getByText(/required|confirm your password/)).toHaveCount(0)
  expect(person.password).toBe('a new secret')

  await page.getByRole('tab', { name: 'Preferences' }).click()
  await page.getByLabel('Currency Symbol').fill('Rs')
  await page.getByRole('switch', { name: 'SENSEX', exact: true }).click()
  service.behave({ fail: { updateSettings: { status: 503 } } })
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Failed to update settings')).toBeVisible()
  await expect(page.getByLabel('Currency Symbol')).toHaveValue('Rs')

  service.behave()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Settings updated successfully')).toBeVisible()
  expect(person.settings).toMatchObject({ global: { currency: 'Rs' }, view: { dashboard: { SENSEX: true } } })
  problems.length = 0
})

for (const button of ['Refresh', 'Reset']) {
  test(`“${button}” takes back what was changed in the preferences before, and nothing since`, async ({
    page,
    openAs,
  }) => {
    await openAs('Trader', '/profile?tab=preferences')
    const currency = page.getByLabel('Currency Symbol')
    const sensex = page.getByRole('switch', { name: 'SENSEX', exact: true })
    await currency.fill('Rs')
    const release = await holdAnswersTo(page, 'getSettings')
    await page.getByRole('button', { name: button, exact: true }).click()
    await sensex.click()
    release()
    await expect(currency).toHaveValue('₹')
    await expect(sensex).toBeChecked()
  })
}

test('a changed name outlasts a session that ends, and a refused clipboard still copies', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await page.addInitScript(() => {
    const refuse = () => Promise.reject(new DOMException('Refused', 'NotAllowedError'))
    Object.defineProperty(navigator.clipboard, 'writeText', { value: refuse })
  })
  await openAs('Trader', '/profile')
  const name = page.getByLabel('Full Name')
  await expect(name).toHaveValue('Meera Kulkarni')
  const code = await page.getByLabel('Your Referral Code').inputValue()
  await page.getByRole('button', { name: 'Copy referral code' }).click()
  await name.fill('Meera ')
  await page.keyboard.press('ControlOrMeta+V')
  await expect(name).toHaveValue(`Meera ${code}`)

  const release = await holdAnswersTo(page, 'updateProfile')
  await page.getByRole('button', { name: 'Save' }).click()
  service.sessions.revokeAll(11)
  release()
  await expect(page.getByText('Your session has ended.')).toBeVisible()
  await page.getByLabel('Email').fill('trader@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('trader-demo')
  await page.keyboard.press('Enter')
  await expect(name).toHaveValue(`Meera ${code}`)
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Profile updated successfully')).toBeVisible()
  await expect(page.getByText('What you had written here is back.')).toHaveCount(0)
  problems.length = 0
})

test('the notice about Telegram opens it once more, where the browser has blocked the first tab', async ({
  page,
  openAs,
}) => {
  await openAs('New user', '/profile?tab=connections')
  for (const name of ['Connect Telegram', 'Open Telegram']) {
    const tab = page.context().waitForEvent('page')
    await page.getByRole('button', { name }).click()
    await tab
  }
})

test('links a Google account and unlinks it with the password', async ({ page, openAs }) => {
  await openAs('Trader', '/profile?tab=connections')
  await page.getByRole('button', { name: 'Connect Google' }).click()
  await page.getByRole('link', { name: 'Link' }).click()
  await page.getByRole('button', { name: 'Disconnect Google' }).click()
  await page.getByLabel('Current password', { exact: true }).fill('trader-demo')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Google disconnected.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Connect Google' })).toBeVisible()
})

test('closes all open trades after a question', async ({ page, openAs, service }) => {
  const { id } = personOf(service, 'Trader')
  const open = () => service.world.positionsOf(id).filter(({ closedAt }) => closedAt === null)
  await openAs('Trader', '/profile?tab=account')
  await page.getByRole('button', { name: 'Close All Open Trades' }).click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(open()).not.toEqual([])
  await page.getByRole('button', { name: 'Close All Open Trades' }).click()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await expect(page.getByText(/open trades closed/)).toBeVisible()
  expect(open()).toEqual([])
})

test('says what could not be loaded, and offers to save only what was', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { getSettings: { status: 500 } } })
  await openAs('Trader', '/profile?tab=preferences')
  const panel = page.getByRole('tabpanel', { name: 'Preferences' })
  const refresh = page.getByRole('button', { name: 'Refresh', exact: true })
  await expect(panel.getByText('Failed to load settings')).toBeVisible()
  await expect(panel.getByRole('button', { name: 'Save' })).toHaveCount(0)

  service.behave({ fail: { '/v1/devices': { status: 500 } } })
  await refresh.click()
  await expect(page.getByRole('alert').filter({ hasText: 'Failed to load devices', visible: true })).toBeVisible()
  await expect(panel.getByRole('button', { name: 'Save' })).toBeVisible()
  await expect(refresh).toBeEnabled()
  await expect(page.getByText('Profile data refreshed')).toHaveCount(0)

  service.behave()
  await refresh.click()
  await expect(page.getByText('Profile data refreshed')).toBeVisible()
  problems.length = 0
})
