import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { deferred } from '@/testing/deferred'
import type { PaymentDesk } from '../payments/payment'
import { paymentsUnderWay } from '../payments/underWay'
import { usePlansArrival } from './usePlansArrival'

const PATH = '/account/plan-upgrade'
const calls: string[] = []
const note =
  (name: string) =>
  (...args: unknown[]) =>
    void calls.push([name, ...args].join(' '))

function open(query: string, load: () => Promise<unknown>) {
  history.replaceState({ position: 4, current: PATH + query, back: '/bots' }, '', PATH + query)
  const desk: PaymentDesk = {
    catalogue: shallowRef(null),
    orderOf: (plan) => ({ plan, seen: null }),
    load: () => Promise.resolve(true),
    start: () => Promise.resolve(),
    show: note('show'),
    refresh: () => Promise.resolve(true),
  }
  const setup = () => {
    usePlansArrival({ desk, load, choose: note('choose'), showPlan: note('scroll to') })
    return () => null
  }
  return mount({ setup })
}

const address = () => location.pathname + location.search

beforeEach(() => void calls.splice(0))

it('shows the named plan with its term, and then goes on with the payment that the payer comes from', async () => {
  const loaded = deferred<void>()
  const screen = open('?plan=7&term=21&ref=mail&provider=zelvo&order=OB-1&checkout=done', () => loaded.promise)
  await flushPromises()
  expect(calls).toEqual([])
  loaded.resolve()
  await flushPromises()
  expect(calls.map((call) => call.split(' (')[0])).toEqual(['choose 7 21', 'scroll to 7'])
  expect(paymentsUnderWay.value).toMatchObject([{ by: 'zelvo', reference: 'OB-1', isNew: true }])
  expect(address()).toBe(`${PATH}?ref=mail`)
  expect(history.state).toEqual({ position: 4, current: `${PATH}?ref=mail`, back: '/bots' })
  screen.unmount()
})

it.each([
  ['?plan=7', ['scroll to 7'], ''],
  ['?plan=some&term=2', [], '?plan=some&term=2'],
  ['?provider=tagadapay&checkout=success', [], '?provider=tagadapay&checkout=success'],
  ['?provider=zelvo', [], '?provider=zelvo'],
])('takes only its own parameters out of the address with %s', async (query, done, left) => {
  open(query, () => Promise.resolve())
  await flushPromises()
  expect(calls).toEqual(done)
  expect(address()).toBe(PATH + left)
})

it('leaves the address of the next screen alone', async () => {
  const loaded = deferred<void>()
  const screen = open('?plan=7&provider=zelvo&order=OB-1', () => loaded.promise)
  screen.unmount()
  loaded.resolve()
  await flushPromises()
  expect(calls).toEqual([])
  expect(address()).toBe(`${PATH}?plan=7&provider=zelvo&order=OB-1`)
})
