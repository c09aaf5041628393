import { expect, test } from 'vitest'
import { signInFailureText } from './failureTexts'

test.each([
  [new Error('INVALID CREDENTIALS'), 'Wrong email or password. Try again.'],
  [new Error('CSRF token mismatch.'), 'Session expired. Reload the page, then sign in again.'],
  ['Request failed with status code 419', 'Session expired. Reload the page, then sign in again.'],
  [new Error('Network Error'), 'Sign-in failed. Check your connection and try again.'],
  [undefined, 'Sign-in failed. Check your connection and try again.'],
])('%s', (failure, text) => {
  expect(signInFailureText(failure)).toBe(text)
})
