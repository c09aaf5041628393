import { expect, it } from 'vitest'
import type { SessionUser } from '@/types/session'
import { formatLastUsed } from './devices'
import { isOrigin } from './isOrigin'
import { LINKED_ACCOUNTS } from './linkedAccounts'
import { defaultPreferences, findTimezones, overlaid } from './preferences'
import { referralFields } from './referral'

const NOW = new Date('2026-03-10T06:00:00Z')

it.each([
  [null, 'Never'],
  ['some day', 'some day'],
  ['2026-03-10T05:59:01Z', 'Just now'],
  ['2026-03-10T07:00:00Z', 'Just now'],
  ['2026-03-10T05:58:59Z', '1 minute ago'],
  ['2026-03-10T03:30:00Z', '2 hours ago'],
  ['2026-03-09T05:00:00Z', '1 day ago'],
  ['2026-03-03T06:00:01Z', '6 days ago'],
])('tells the last use %s as "%s"', (time, text) => {
  expect(formatLastUsed(time, NOW)).toBe(text)
})

it('tells a use of more than a week ago by its date and time', () => {
  expect(formatLastUsed('2026-03-02T06:00:00Z', NOW)).toMatch(/2026.* \d\d:\d\d/)
})

it.each([
  [{ google_id: null, telegram_id: 0 }, ['', ''], ['', 'Chat ID: ']],
  [{ google_id: ' 12345 ', telegram_id: ' ' }, ['12345', ''], ['', 'Chat ID: ']],
  [{ google_id: '1234567', telegram_id: '0' }, ['1234567', ''], ['ID …1234567', 'Chat ID: ']],
  [
    { google_id: '117000000000012345678', telegram_id: 77 },
    ['117000000000012345678', '77'],
    ['ID …12345678', 'Chat ID: 77'],
  ],
])('reads what is linked from %o', (ids, linked, details) => {
  const user = {
    id: 1,
    name: '',
    email: '',
    email_verified_at: '',
    created_at: '',
    role: 5,
    ...ids,
  } satisfies SessionUser
  const found = LINKED_ACCOUNTS.map(({ linkedId }) => linkedId(user))
  expect(found).toEqual(linked)
  expect(LINKED_ACCOUNTS.map(({ detail }, place) => detail(found[place] ?? ''))).toEqual(details)
})

it('lays stored preferences over the held ones, and takes what is no group for an empty one', () => {
  const { global } = defaultPreferences()
  const typed = { ...global, currency: 'Rs' }
  expect(overlaid(typed, { language: 'hi', notification: null, trade: [], newer: 1 })).toEqual({
    ...typed,
    language: 'hi',
    notification: {},
    trade: {},
    newer: 1,
  })
  for (const stored of [undefined, null, [], 'en']) expect(overlaid(typed, stored)).toEqual(typed)
})

it('finds time zones by a part of their label', () => {
  expect(findTimezones('')).toHaveLength(10)
  expect(findTimezones('ASIA').map(({ value }) => value)).toEqual([
    'Asia/Kolkata',
    'Asia/Dubai',
    'Asia/Singapore',
    'Asia/Tokyo',
  ])
})

it.each([
  [{ referCode: 'A1' }, ['A1', 'https://api.example/app/signup?ref=A1', '']],
  [
    { referCode: 'A1', webReferralLink: 'https://w', telegramReferralLink: 'https://t' },
    ['A1', 'https://w', 'https://t'],
  ],
  [{ referCode: 417 }, ['417', 'https://api.example/app/signup?ref=417', '']],
  [{}, ['', '', '']],
])('offers the code and the links in %o to copy', (info, values) => {
  expect(referralFields(info, 'https://api.example').map(({ value }) => value)).toEqual(values)
})

it.each([
  ['https://api.example', true],
  ['http://localhost:8080', true],
  ['HTTPS://api.example', false],
  ['api.example', false],
  ['https://', false],
  ['https:///api', false],
  ['https://a b', false],
  ['javascript:alert(1)', false],
])('takes "%s" for an origin: %s', (address, expected) => {
  expect(isOrigin(address)).toBe(expected)
})
