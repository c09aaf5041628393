import { expect, it, vi } from 'vitest'
import { pathCall } from '@/app/pathCall'
import { remoteCall } from '@/app/remoteCall'
import { fakeService, Refusal } from '@/testing/fakeService'
import { endSession } from './sessionGuard'
import { noteChange, sharedAnswers } from './sharedAnswers'

const open = () => {
  const answers: ((text: string) => void)[] = []
  const ask = vi.fn<(question: string) => Promise<string>>(() => new Promise((resolve) => answers.push(resolve)))
  return { ask, answers, load: sharedAnswers(ask) }
}

it('gives one answer to all who ask the same while the request is under way, and asks anew afterwards', async () => {
  const { ask, answers, load } = open()
  const first = load('a')
  const second = load('a')
  const other = load('b')
  expect(ask.mock.calls).toEqual([['a'], ['b']])
  answers[0]?.('A')
  answers[1]?.('B')
  expect(await Promise.all([first, second, other])).toEqual(['A', 'A', 'B'])
  void load('b')
  expect(ask).toHaveBeenCalledTimes(3)
})

it('asks again after a failure', async () => {
  const ask = vi.fn(() => Promise.reject(new Error('lost')))
  const load = sharedAnswers(ask)
  await Promise.allSettled([load(), load()])
  await expect(load()).rejects.toThrow('lost')
  expect(ask).toHaveBeenCalledTimes(2)
})

it.each<[what: string, happen: () => unknown, asked: number]>([
  ['a step has ended', () => remoteCall('bot', 'saveBot', { data: {} }), 2],
  [
    'a step got no answer',
    () => remoteCall('trade', 'bulkCloseTrades', { data: { tradeIds: [1] } }).catch(() => undefined),
    2,
  ],
  ['a step by an address has ended', () => pathCall('POST /logout'), 2],
  ['the service has told of a change', noteChange, 2],
  ['the session has ended', endSession, 2],
  ['the request has waited so long that it may be lost', () => vi.setSystemTime(Date.now() + 3000), 2],
  ['other things were read', () => Promise.all([remoteCall('bot', 'botList'), pathCall('GET /user')]), 1],
])('asks again only if the former answer may be out of date: %s', async (_, happen, asked) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  fakeService(({ body }) => (JSON.stringify(body ?? '').includes('bulkClose') ? new Refusal(504) : {}))
  const { ask, load } = open()
  void load('a')
  await happen()
  void load('a')
  expect(ask).toHaveBeenCalledTimes(asked)
  vi.useRealTimers()
})
