import { expect, test } from 'vitest'
import { withoutSecrets } from './secrets'

const inner = encodeURIComponent('/reset-password?email=a@b.in&token=abc')

test.each([
  ['/bots?page=2', '/bots?page=2'],
  ['/login?telegram_token=abc&redirect=%2Fbots', '/login?telegram_token=&redirect=%2Fbots'],
  ['/x?my_token=1&token=a%26b#top', '/x?my_token=1&token=#top'],
  [`/login?redirect=${inner}&x=1`, `/login?redirect=${inner.replace('abc', '')}&x=1`],
  [
    `/a?redirect=${encodeURIComponent(`/login?redirect=${inner}`)}`,
    `/a?redirect=${encodeURIComponent(`/login?redirect=${inner.replace('abc', '')}`)}`,
  ],
  ['/login?redirect=/x?a=1%26token=abc%26b=2&c=3', '/login?redirect=/x?a=1%26token=%26b=2&c=3'],
  ['/login?redirect=/x?token%3Dabc', '/login?redirect=/x?token%3D'],
  ['/login?redirect=/x?token=abc%26email=a@b.in&c=3', '/login?redirect=/x?token=%26email=a@b.in&c=3'],
  ['/account/plan-upgrade?upi_return=r%2F1&plan=7', '/account/plan-upgrade?upi_return=&plan=7'],
  ['GET https://o.in/api/v1/upi/return/r%2F1?x=1 failed', 'GET https://o.in/api/v1/upi/return/?x=1 failed'],
  ['at go (https://o.in/?google_exchange=abc:1:2)\nat next', 'at go (https://o.in/?google_exchange=\nat next'],
])('leaves the one-time tokens out of %s', (text, clean) => expect(withoutSecrets(text)).toBe(clean))
