import { expect, it } from 'vitest'
import { hostLabel } from './hostLabel'

it.each([
  ['orvixbot.example', ''],
  ['Staging.OrvixBot.example', 'staging'],
  ['two.staging.orvixbot.example', 'two.staging'],
  ['notorvixbot.example', ''],
  ['localhost', ''],
])('%s is labelled "%s"', (host, label) => {
  expect(hostLabel(host, 'orvixbot.example')).toBe(label)
})
