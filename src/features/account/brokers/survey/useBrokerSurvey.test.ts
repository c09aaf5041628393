import { beforeEach, expect, test, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import { useBrokerSurvey } from './useBrokerSurvey'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const listed = [
  { id: 1, slug: 'a', name: 'A', selected: true },
  { id: 2, slug: 'b', name: 'B', selected: false },
  { id: 3, slug: 'c', name: 'C' },
]
let service: ReturnType<typeof fakeMethods>

beforeEach(() => {
  vi.mocked(notify).mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
  service = fakeMethods({ brokerList: { data: listed }, toggleSelection: { success: true } })
})

const sent = () => service.requests.flatMap(({ body }) => (body.broker_slug ? [body.broker_slug] : []))

test('all answers are sent together, and after a failure only what still differs', async () => {
  const survey = useBrokerSurvey()
  await survey.loadBrokers()
  for (const slug of ['a', 'b', 'c']) survey.choose(slug, slug !== 'a')
  survey.choose('c', false)
  survey.choose('c', true)
  service.answers.toggleSelection = new Refusal(500)
  expect(await survey.sendAll()).toBe(false)
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'Failed to update A')
  expect([...survey.chosen.value].sort()).toEqual(['a', 'b', 'c'])

  service.answers.toggleSelection = { success: true }
  expect(await survey.sendAll()).toBe(true)
  expect(await survey.sendAll()).toBe(true)
  expect(sent()).toEqual(['a', 'b', 'c'])
})

test('a refresh keeps what has not been sent, and a failed one keeps the brokers', async () => {
  const survey = useBrokerSurvey()
  await survey.loadBrokers()
  survey.choose('b', true)
  service.answers.brokerList = { data: [...listed] }
  await survey.loadBrokers()
  expect([...survey.chosen.value].sort()).toEqual(['a', 'b'])

  service.answers.brokerList = new Refusal(500)
  await survey.loadBrokers()
  expect(survey.brokers.value).toHaveLength(3)
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'Failed to load brokers')
})

test('an answer that another device has given meanwhile is not turned over again', async () => {
  const survey = useBrokerSurvey()
  await survey.loadBrokers()
  service.answers.brokerList = { data: listed.map((broker) => ({ ...broker, selected: true })) }
  survey.choose('b', true)
  survey.choose('a', false)
  expect(await survey.sendAll()).toBe(true)
  expect(sent()).toEqual(['a'])
})
