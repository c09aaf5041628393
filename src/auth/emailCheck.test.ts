import { expect, test } from 'vitest'
import { checkNewEmail } from './emailCheck'

const INVALID = 'Please enter a valid email address'
const NOT_REAL = 'Please use a real email address'
const BAD_DOMAIN = 'Please use an email with a valid domain'

test.each([
  ['asha@pillai.in', true],
  ['Asha@PILLAI.IN', true],
  ['a.b+c@mail.pillai.com', true],
  ['asha@pillai.me', true],
  ['asha@pillai.io', true],
  ['asha@pillai.co', true],
  ['asha@pillai.ai', true],
  ['asha@pillai', INVALID],
  ['asha@pillai.i', INVALID],
  ['asha@pillai.c0m', INVALID],
  ['asha@pillai..in', INVALID],
  [' asha@pillai.in', INVALID],
  ['asha@home@pillai.in', INVALID],
  ['asha@pillai.test', NOT_REAL],
  ['asha@pillai.zz', BAD_DOMAIN],
  ['asha@mailinator.com', NOT_REAL],
  ['asha@Mailinator.COM', NOT_REAL],
  ['asha@sub.mailinator.com', true],
  ['asha@dropmail.me', NOT_REAL],
  ['asha@grr.la', BAD_DOMAIN],
])('%s: %s', (email, verdict) => {
  expect(checkNewEmail(email)).toBe(verdict)
})
