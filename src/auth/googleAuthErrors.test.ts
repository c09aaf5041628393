import { expect, test } from 'vitest'
import { errorMessageOr } from './googleAuthErrors'

test.each([
  [new Error('Email taken'), 'Email taken'],
  [new Error('An error occurred'), 'fallback'],
  [new Error('  '), 'fallback'],
  ['a plain text', 'fallback'],
])('%s reads as %s', (failure, text) => {
  expect(errorMessageOr(failure, 'fallback')).toBe(text)
})
