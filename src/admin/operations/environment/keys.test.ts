import { expect, it } from 'vitest'
import { keyProblem, normalKey } from './keys'

it('writes typed words as a key', () => {
  expect(normalKey('mail  from name')).toBe('MAIL_FROM_NAME')
})

it.each([
  ['', 'Key is required'],
  ['7', undefined],
  ['APP-NAME', 'Use A–Z, 0–9, and _ only'],
  ['APP_NAME', 'Key already exists'],
  ['APP_NAME_2', undefined],
])('finds in "%s" the problem %s', (key, problem) => {
  expect(keyProblem(key, ['app_name '])).toBe(problem)
})
