import { expect, it } from 'vitest'
import { foundCommands, optionsOf, usualOptions } from './catalogue'

it('sends options by their names without dashes, the last of two with one name, and none without a name', () => {
  const rows = [
    { key: '--queue', value: 'one' },
    { key: '', value: 'lost' },
    { key: '-timeout', value: '' },
    { key: 'queue', value: 'two' },
  ]
  expect(optionsOf(rows)).toEqual({ queue: 'two', timeout: '' })
})

it('finds commands by name and description, and offers their usual options in order', () => {
  const commands = [
    { name: 'app:one', description: 'Mails', options: null },
    { name: 'app:two', description: null, options: ['timeout', 'x', 'queue'] },
  ]
  expect(foundCommands(commands, 'MAIL')).toEqual([commands[0]])
  expect(foundCommands(commands, null)).toHaveLength(2)
  expect(foundCommands(commands, 'null')).toEqual([])
  expect(commands.map(usualOptions)).toEqual([[], ['queue', 'timeout']])
})
