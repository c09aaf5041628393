import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { writeCampaign } from '../local-service/world/campaigns'
import { publishNotice } from '../local-service/world/publishedNotices'
import { holdAnswersTo } from './answers'
import { expect, hearsNotifications, test } from './fixtures'

test('a published notice reaches a signed-in user at once', async ({ page, openAs }) => {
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

test('a mail to all is sent only by its button, and a second time only after a question', async ({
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

test('a mail to all whose answer was lost is asked about even after a mail to one has been sent', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const path = '/v1/admin/email/send-bulk'
  service.behave({ fail: { [path]: { status: 504 } } })
  await openAs('Administrator', '/admin/emails')
  const write = async () => {
    await page.getByLabel('Subject').fill('Service tonight')
    await page.getByLabel('Message').fill('We rest from ten to eleven.')
  }
  await page.getByRole('button', { name: 'All users' }).click()
  await write()
  await page.getByRole('button', { name: 'Send to all users' }).click()
  await expect(page.getByRole('alert')).toContainText('may have been sent all the same')

  await page.getByRole('button', { name: 'Single user' }).click()
  await page.getByRole('combobox', { name: 'Recipient user' }).fill('Meera')
  await page.getByRole('option', { name: 'Meera' }).first().click()
  await page.getByRole('button', { name: 'Send email' }).click()
  await expect(page.getByText('Email sent successfully')).toBeVisible()
  await expect(page.getByLabel('Subject')).toHaveValue('')

  await page.getByRole('button', { name: 'All users' }).click()
  await write()
  await page.getByRole('button', { name: 'Send to all users' }).click()
  await expect(page.getByRole('dialog', { name: 'Send again?' })).toBeVisible()
  problems.length = 0
})

test('typing over the recipient of a mail removes that recipient', async ({ page, openAs }) => {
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

  // Once Meera is found, Enter would pick her.
  const find = await holdAnswersTo(page, 'userList')
  await recipient.fill('Meera')
  await expect(send).toBeDisabled()
  await recipient.press('Enter')
  await page.getByLabel('Subject').click()
  find()
  await expect(recipient).toHaveValue('')
  await expect(send).toBeDisabled()
  expect(sent).toEqual([])

  await recipient.fill('Meera')
  await expect(page.getByRole('option')).toHaveCount(1)
  await recipient.press('ArrowDown')
  await recipient.press('Enter')
  await expect(recipient).toHaveValue('Meera Kulkarni (trader@orvixbot.example)')
  await send.click()
  await expect(page.getByText('Email sent successfully')).toBeVisible()
  expect(sent).toMatchObject([{ user_id: 11 }])
})

const fillNotice = async (page: Page) => {
  await page.getByLabel('Title').fill('Service tonight')
  await page.getByLabel('Message').fill('We rest from ten to eleven.')
}

const tell = ({ world }: LocalService) =>
  publishNotice(world, { title: 'Expiry', message: 'Today', channel_type: 'announcement', is_pinned: false }, null).told

const choose = async (page: Page, field: string, option: string) => {
  await page.getByRole('combobox', { name: field }).click()
  await page.getByRole('option', { name: option, exact: true }).click()
}

const TO_MANY = [
  {
    what: 'a notice to all',
    screen: '/admin/notifications',
    sends: '/notifications/public',
    fill: fillNotice,
    button: 'Send Notification',
  },
  {
    what: 'a notice to chosen users',
    screen: '/admin/notifications',
    sends: '/notifications/users',
    async fill(page: Page) {
      await fillNotice(page)
      await choose(page, 'Target', 'Specific Users')
      await page.getByRole('combobox', { name: 'Select Users' }).fill('Meera Kulkarni')
      await page.getByRole('option', { name: 'Meera Kulkarni' }).click()
    },
    button: 'Send Notification',
  },
  {
    what: 'a republished notice',
    screen: '/admin/notifications',
    sends: '/republish',
    button: 'Republish notification',
  },
  {
    what: 'a mail to all',
    screen: '/admin/emails',
    sends: '/email/send-bulk',
    async fill(page: Page) {
      await page.getByRole('button', { name: 'All users' }).click()
      await page.getByLabel('Subject').fill('Service tonight')
      await page.getByLabel('Message').fill('We rest from ten to eleven.')
    },
    button: 'Send to all users',
  },
  {
    what: 'a new campaign',
    screen: '/admin/campaigns/create',
    sends: '/admin/campaigns',
    async fill(page: Page) {
      await page.getByLabel('Campaign Name').fill('Spring')
      await choose(page, 'Schedule Type', 'Daily')
      await page.getByRole('combobox', { name: 'Blade Template' }).click()
      await page.getByRole('option', { name: 'News' }).click()
    },
    button: 'Create & Schedule',
  },
  {
    what: 'a changed campaign',
    screen: '/admin/campaigns/4',
    sends: '/admin/campaigns/4',
    fill: (page: Page) => page.getByLabel('Email Subject Line').fill('More bots in January'),
    button: 'Update & Schedule',
  },
]
for (const { what, screen, sends, fill, button } of TO_MANY) {
  test(`${what} that may have been sent goes out a second time only after a confirmation`, async ({
    page,
    openAs,
    service,
    problems,
    settled,
  }) => {
    tell(service)
    let sent = 0
    await page.route('**/api/v1/**', (route) => {
      if (route.request().method() === 'GET' || !route.request().url().endsWith(sends)) return route.fallback()
      sent += 1
      return sent === 1 ? route.fulfill({ status: 500, json: { message: 'Server Error' } }) : route.fallback()
    })
    await openAs('Administrator', screen)
    await fill?.(page)
    const send = page.getByRole('button', { name: button }).first()
    await send.click()
    await expect(page.getByText('may have been sent all the same').first()).toBeVisible()

    // The unknown outcome also outlives a reload of the page. By keyboard, no press counts as the second half of a
    // double click.
    const question = page.getByRole('dialog', { name: 'Send again?' })
    // The button takes no press while the form loads anew.
    await settled()
    await send.press('Enter')
    await question.getByRole('button', { name: 'Cancel' }).click()
    await page.reload()
    await expect(send).toBeVisible()
    await settled()
    await send.press('Enter')
    expect(sent).toBe(1)
    await question.getByRole('button', { name: 'Send again' }).click()
    await expect(page.getByText(/sent to|republished to|queued for|Campaign (created|updated)/).first()).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(sent).toBe(2)
    problems.length = 0
  })
}

test('a notice keeps the pin and the message that a colleague gives it while its title is edited', async ({
  page,
  openAs,
  service,
}) => {
  const notice = tell(service)
  await openAs('Administrator', '/admin/notifications')
  await page.getByRole('button', { name: 'Edit notification' }).first().click()
  const dialog = page.getByRole('dialog', { name: 'Edit Notification' })
  await dialog.getByLabel('Title').fill('Expiry day')
  notice.is_pinned = true
  notice.message = 'On Thursday'
  await dialog.getByRole('button', { name: 'Update' }).click()
  await expect(page.getByText('Notification updated successfully')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'Expiry day' })).toContainText('Pinned')
  expect(notice).toMatchObject({ title: 'Expiry day', message: 'On Thursday', is_pinned: true })
})

test('a campaign keeps what a colleague changes meanwhile, and one that was paused goes on only after a confirmation', async ({
  page,
  openAs,
  service: { world },
}) => {
  const [campaign] = world.campaigns
  if (!campaign) throw new Error('There is no campaign')
  campaign.target_type = 'specific_users'
  campaign.user_ids = [11, 12]
  await openAs('Administrator', `/admin/campaigns/${campaign.id}`)
  await page.getByLabel('Email Subject Line').fill('More bots in January')
  campaign.user_ids = [12, 13]
  campaign.channel = 'both'
  campaign.pausedAt = world.now()

  const save = page.getByRole('button', { name: 'Update & Schedule' })
  const question = page.getByRole('dialog', { name: 'Resume Campaign' })
  await save.click()
  await expect(question).toContainText('It is "paused" by now, and saving sets it going again.')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(question).toHaveCount(0)
  expect(campaign).toMatchObject({ subject: 'Your plan gets more bots in January', pausedAt: expect.any(Number) })

  await save.press('Enter')
  await question.getByRole('button', { name: 'Schedule' }).click()
  await expect(page.getByText('Campaign updated')).toBeVisible()
  const expected = { subject: 'More bots in January', user_ids: [12, 13], channel: 'both', pausedAt: null }
  expect(campaign).toMatchObject(expected)
})

test('a campaign that a colleague has addressed to everybody meanwhile goes out only after a confirmation', async ({
  page,
  openAs,
  service: { world },
}) => {
  const campaign = world.campaigns.find(({ scheduled_at }) => Date.parse(scheduled_at ?? '') > world.now())
  if (!campaign) throw new Error('None is planned')
  campaign.status = 'draft'
  campaign.target_type = 'specific_users'
  campaign.user_ids = [11, 12]
  await openAs('Administrator', `/admin/campaigns/${campaign.id}`)
  await expect(page.getByText('2 selected user(s)')).toBeVisible()
  campaign.target_type = 'all_users'
  campaign.user_ids = []

  await page.getByRole('button', { name: 'Update & Schedule' }).click()
  const question = page.getByRole('dialog', { name: 'Schedule Campaign' })
  await expect(question).toContainText('Somebody else has changed who gets it.')
  await expect(question).toContainText('Who gets it: All Users.')
  await question.getByRole('button', { name: 'Cancel' }).click()
  expect(campaign.status).toBe('draft')
})

test('saving a campaign that has gone out warns that it is sent again, also when it has become a draft since', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const { world } = service
  const campaign = world.campaigns.find(({ scheduled_at }) => Date.parse(scheduled_at ?? '') < world.now())
  if (!campaign) throw new Error('None has gone out')
  writeCampaign(world, campaign, { ...campaign, status: 'draft' })
  const saves: string[] = []
  page.on('request', (request) => request.method() === 'PUT' && saves.push(request.url()))
  await openAs('Administrator', `/admin/campaigns/${campaign.id}`)
  await page.getByLabel('Email Subject Line').fill('The market rests on Monday')
  const save = page.getByRole('button', { name: 'Update & Schedule' })
  const question = page.getByRole('dialog')
  service.behave({ fail: { [`/v1/admin/campaigns/${campaign.id}/logs`]: { status: 503 } } })
  await save.click()
  await expect(page.getByText('Failed to save campaign')).toBeVisible()
  service.behave()
  await save.press('Enter')
  await expect(question).toContainText(/People have received ".+" already. Saving sends it to everybody again/)
  await expect(question).toContainText('it goes out at once')
  await question.getByRole('button', { name: 'Cancel' }).click()
  expect(saves).toEqual([])
  problems.length = 0
})
