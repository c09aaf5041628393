import { expect, it } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import { bulkText, emptyMail, isSendable, sendToAll, sendToOne, withTemplate } from './compose'

const templates = [
  { key: 'plan_price_update', default_subject: null },
  { key: 'notice', default_subject: 'A note' },
  { key: 'plain' },
]
const now = new Date('2026-03-10T12:00:00Z')
const mail = { ...emptyMail(), subject: 'Mine', body: 'Text', recipient: 11 }

it.each([
  ['notice', 'Mine', 'Mine'],
  ['notice', '', 'A note'],
  ['plain', '', ''],
  [null, 'Mine', 'Mine'],
  ['plan_price_update', 'Mine', 'Important: Subscription price update'],
])('choosing the template %s turns the subject "%s" into "%s"', (key, subject, expected) => {
  expect(withTemplate({ ...mail, subject }, key, templates, now).subject).toBe(expected)
})

it('proposes the terms of a price update, and sends them only with a price update', async () => {
  const update = withTemplate({ ...mail, body: '', grandfatherMonths: 9 }, 'plan_price_update', templates, now)
  expect(update).toMatchObject({ effectiveDate: '2026-03-17', grandfatherMonths: 3 })
  const isSendableOn = (effectiveDate: string) => isSendable({ ...update, effectiveDate })
  expect(['2026-03-17', '', '0026-03-17'].map(isSendableOn)).toEqual([true, false, false])

  const sent = fakeService(() => ({ success: true }))
  await sendToOne(update)
  await sendToAll({ ...update, template: null, body: 'Text' })
  const subject = 'Important: Subscription price update'
  expect(sent.map(({ path, body }) => [path, body])).toEqual([
    [
      '/v1/admin/email/send',
      {
        user_id: 11,
        template_key: 'plan_price_update',
        subject,
        body: '',
        effective_date: '2026-03-17',
        grandfather_months: 3,
      },
    ],
    ['/v1/admin/email/send-bulk', { send_to_all: true, template_key: null, subject, body: 'Text' }],
  ])
})

it('needs a recipient only for a mail to a single user', () => {
  const nobody = { ...mail, recipient: null }
  expect([mail, nobody, { ...nobody, mode: 'all' as const }, { ...mail, body: '' }].map(isSendable)).toEqual([
    true,
    false,
    true,
    false,
  ])
})

it.each([
  [{ mode: 'queued', recipient_count: 250, chunks: 3 }, 'Email queued for 250 recipients in 3 batches'],
  [{ mode: 'queued' }, 'Email queued for 0 recipients in 0 batches'],
  [{ recipient_count: 1 }, 'Email sent to 1 recipient'],
  [undefined, 'Email sent to 0 recipients'],
])('reads from the answer %j how many people a mail to all has reached', (data, text) => {
  expect(bulkText({ data })).toBe(text)
})
