import { expect, it } from 'vitest'
import type { AdminSupportConversation } from '@/types/support'
import { findConversations } from './findConversations'
import { buttonRows, isDeadLink, newEntry, type ActionButtonEntry } from './replyButtons'
import { waitedSince } from './supportTimes'

const entry = (given: Partial<ActionButtonEntry>) => ({ ...newEntry(), ...given })

it('sends only finished buttons, each with the value of its type', () => {
  const rows = [
    [entry({ text: ' Yes ', callback: ' yes ', url: 'https://left.example' }), entry({ callback: 'no-text' })],
    [entry({ text: 'Typed before the type changed', type: 'url', callback: 'key', url: ' ' })],
    [entry({ text: 'Guide', type: 'url', url: '/faq' }), entry({ text: 'No', callback: 'no' })],
  ]
  expect(buttonRows(rows)).toEqual([
    [{ text: 'Yes', callback: 'yes' }],
    [
      { text: 'Guide', url: '/faq' },
      { text: 'No', callback: 'no' },
    ],
  ])
})

it.each([
  ['javascript:alert(1)', true],
  ['example.com', true],
  ['', false],
  ['mailto:help@orvixbot.example', false],
  [' https://orvixbot.example ', false],
])('takes "%s" for an address that nobody can open: %s', (url, isDead) => {
  expect(isDeadLink(entry({ type: 'url', url }))).toBe(isDead)
  expect(isDeadLink(entry({ type: 'callback', url }))).toBe(false)
})

it('finds conversations by their user, subject or last message, with the text as typed', () => {
  const talks: AdminSupportConversation[] = [
    { id: 1, status: 'open', user: { id: 7, name: 'Meera Rao', email: 'm@orvixbot.example' } },
    { id: 2, status: 'open', subject: 'xABCx', last_message: null },
    { id: 3, status: 'closed', last_message: 'Thank you, Meera' },
  ]
  const found = (search: string) => findConversations(talks, search).map(({ id }) => id)
  expect([found('  '), found('abc'), found('MEERA'), found('meera ')]).toEqual([[1, 2, 3], [2], [1, 3], [1]])
})

it('tells how long somebody has waited', () => {
  const now = new Date('2026-03-10T12:00:00+05:30')
  const after = (minutes: number) => waitedSince(new Date(now.getTime() - minutes * 60_000).toISOString(), now)
  expect([-5, 0.9, 59, 61, 23 * 60].map(after)).toEqual(['now', 'now', '59m', '1h', '23h'])
  expect(after(26 * 60)).toMatch(/Mar/)
})
