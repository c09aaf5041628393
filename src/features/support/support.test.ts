import { expect, it } from 'vitest'
import type { ConversationStatus, SupportConversation } from '@/types/support'
import { chooseFiles } from './chooseFiles'
import { conversationAge, findConversations } from './conversations'
import { messageDays } from './messageDays'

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

it('heads messages with their days, in the order in which they first come', () => {
  const now = new Date('2026-03-10T12:00:00')
  const times = ['2026-03-10T09:00:00', '2026-03-09T23:59:00', '', '2026-03-10T10:00:00', '2025-12-31T10:00:00']
  const days = messageDays(
    times.map((created_at) => ({ created_at })),
    now,
  )
  expect(days.map(({ label, messages }) => [label, messages.length])).toEqual([
    ['Today', 2],
    ['Yesterday', 1],
    ['', 1],
    [expect.stringMatching(/2025/), 1],
  ])
})

it('tells the age of a conversation, and the day from a week on', () => {
  const now = Date.parse('2026-03-10T12:00:00+05:30')
  const age = (ago: number) => conversationAge(new Date(now - ago * 60_000).toISOString(), 'just now', now)
  expect([0, 59, 61, 3 * 24 * 60, 8 * 24 * 60].map(age)).toEqual(['just now', '59m ago', '1h ago', '3d ago', '2 Mar'])
})
