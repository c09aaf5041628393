import { expect, it } from 'vitest'
import { changeNotice, changeQuestion, foundFlags } from './flags'

const flag = (key: string, description?: string) => ({ key, value: true, beta_value: false, description })

it('finds flags by key, label and description', () => {
  const flags = [flag('allow_email'), flag('unheard_of', 'New mails'), flag('constructor')]
  const keys = (search: string) => foundFlags(flags, search).map(({ key }) => key)
  expect(keys('SENDING')).toEqual(['allow_email'])
  expect(keys('mail')).toEqual(['allow_email', 'unheard_of'])
  expect(keys('')).toHaveLength(3)
})

it('names the flag and those concerned in the question and in the notice', () => {
  const change = { key: 'unheard_of', field: 'beta_value', to: false } as const
  expect(changeQuestion(change)).toMatchObject({
    title: 'Disable unheard_of?',
    message: 'This will disable the "unheard_of" feature for beta users only.',
  })
  expect(changeNotice(change, 0)).toBe("'unheard_of' beta disabled")
  expect(changeNotice({ key: 'allow_trading', field: 'value', to: true }, 12)).toBe(
    "'Allow Trading' enabled — notified 12 user(s)",
  )
})
