import { expect, it } from 'vitest'
import type { ConversationStatus, SupportConversation } from '@/types/support'
import { chooseFiles } from './chooseFiles'
import { findConversations } from './conversations'

const file = (name: string, size = 1) => new File([new Uint8Array(size)], name)
const LIMIT = 5 * 1024 * 1024

it.each([
  ['as many as fit', 3, [file('a'), file('b'), file('c'), file('d')], ['a', 'b'], []],
  ['none beyond five', 5, [file('a')], [], ['Maximum 5 files allowed.']],
  [
    'none that is too large',
    0,
    [file('a', LIMIT), file('b', LIMIT + 1)],
    ['a'],
    ['b exceeds 5MB limit and was skipped.'],
  ],
])('takes %s', (_, held, picked, added, warnings) => {
  const chosen = Array.from({ length: held }, () => file('held'))
  const result = chooseFiles(chosen, picked)
  expect(result.files.slice(held).map(({ name }) => name)).toEqual(added)
  expect(result.warnings).toEqual(warnings)
})

it('finds conversations by filter, text and number', () => {
  const talk = (
    id: number,
    status: ConversationStatus,
    subject: string,
    last_message?: string,
  ): SupportConversation => ({
    id,
    status,
    subject,
    last_message,
  })
  const talks = [
    talk(12, 'open', 'Budget'),
    talk(120, 'waiting_on_user', ''),
    talk(3, 'closed', 'Orders', 'Since 12 o’clock'),
    talk(4, 'waiting_on_admin', 'budget'),
  ]
  const found = (...how: [Parameters<typeof findConversations>[1], string]) =>
    findConversations(talks, ...how).map(({ id }) => id)
  expect(found('all', ' ')).toEqual([12, 120, 3, 4])
  expect(found('all', '12')).toEqual([12, 120, 3])
  expect(found('active', ' BUDGET ')).toEqual([12, 4])
  expect([found('awaiting', ''), found('closed', '')]).toEqual([[120], [3]])
})
