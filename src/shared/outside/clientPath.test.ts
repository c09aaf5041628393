import { expect, test } from 'vitest'
import { isClientPath } from './clientPath'

test.each(['/', '/bots?page=2#top', '/logouts', '/reports/logout'])('follows %s', (path) => {
  expect(isClientPath(path)).toBe(true)
})

test.each([
  undefined,
  '',
  'bots',
  'https://evil.example',
  '//evil.example',
  '/\\evil.example',
  '/\t/evil.example',
  '/..//evil.example',
  '/logout',
  '/Logout/?a=1',
  '/./logout',
  '/bots/../logout',
  '/%2e/logout#top',
  '/lo\ngout',
  '/app/logout',
])('does not follow %j', (path) => {
  expect(isClientPath(path)).toBe(false)
})
