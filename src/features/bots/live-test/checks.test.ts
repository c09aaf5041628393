import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { startBrokerAuth } from '@/app/mobileAuth'
import { isNativeApp } from '@/shared/page/nativeApp'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { showPage } from '@/testing/showPage'
import { useFundsCheck } from './useFundsCheck'
import { useStaticIpCheck } from './useStaticIpCheck'
import { useTokenCheck } from './useTokenCheck'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))
vi.mock('@/shared/page/nativeApp', () => ({ isNativeApp: vi.fn() }))
vi.mock('@/app/mobileAuth', () => ({ startBrokerAuth: vi.fn() }))

let answers: Record<string, unknown>

beforeEach(() => {
  vi.mocked(notify).mockClear()
  vi.mocked(startBrokerAuth).mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
  answers = {}
  fakeService(({ body }) => answers[(body as { method: string }).method])
})

function onScreen<Check>(useCheck: () => Check) {
  let check: Check | undefined
  const screen = mount(
    defineComponent({
      setup() {
        check = useCheck()
        return () => null
      },
    }),
  )
  if (!check) throw new Error('The screen was not set up')
  return { ...check, leave: () => screen.unmount() }
}

const funds = { available: 5000, usedMargin: 0, totalBalance: 5000, minimumToTrade: 25_000 }

test.each([
  ['checkToken', useTokenCheck, { isTokenValid: true }, 'success', ['positive', 'Token is valid']],
  ['checkToken', useTokenCheck, { isTokenValid: false }, 'error', ['negative', 'Token is invalid or expired']],
  ['checkToken', useTokenCheck, null, 'error', ['negative', 'Failed to check token']],
  [
    'getStaticIpConfig',
    useStaticIpCheck,
    { orderManagerCount: 2 },
    'success',
    ['positive', 'Found 2 Order Manager(s)'],
  ],
  [
    'getStaticIpConfig',
    useStaticIpCheck,
    { orderManagerCount: 0, orderManagers: [] },
    'error',
    ['warning', 'No Order Manager allocated. Request one to proceed.'],
  ],
  ['checkFunds', useFundsCheck, { funds, hasEnoughFunds: true }, 'success', ['positive', 'Sufficient funds available']],
  [
    'checkFunds',
    useFundsCheck,
    { funds, hasEnoughFunds: false },
    'error',
    ['warning', 'Insufficient funds. Available: ₹5,000.00'],
  ],
  ['checkFunds', useFundsCheck, { fundsError: 'Closed at night' }, 'error', ['negative', 'Closed at night']],
  ['checkFunds', useFundsCheck, {}, 'pending', undefined],
] as const)('%s: %s judges the answer %o', async (method, useCheck, data, status, notice) => {
  answers[method] = { data }
  const check = onScreen<{ run: () => Promise<void>; status: { value: string } }>(useCheck)
  const running = check.run()
  expect(check.status.value).toBe('checking')
  await running
  expect(check.status.value).toBe(status)
  expect(vi.mocked(notify).mock.lastCall).toEqual(notice)
})

test('a failed request keeps the funds that were loaded before', async () => {
  const check = onScreen(useFundsCheck)
  answers.checkFunds = { data: { funds, hasEnoughFunds: true } }
  await check.run()
  answers.checkFunds = new Refusal(500)
  await check.run()
  expect(check.status.value).toBe('error')
  expect(check.problem.value).toBe('Failed to fetch funds')
  expect(check.funds.value?.available).toBe(5000)
})

test('an answer that comes after the screen was left shows no notice', async () => {
  const answer = deferred<unknown>()
  answers.checkToken = answer.promise
  const check = onScreen(useTokenCheck)
  const running = check.run()
  check.leave()
  answer.resolve({ data: { isTokenValid: false } })
  await running
  expect(notify).not.toHaveBeenCalled()
})

test.each([
  ['', false],
  ['javascript:alert(1)', false],
  ['/auth/broker', false],
  ['https://broker.example/authorize?id=1', true],
])('the address "%s" is opened to renew a token: %s', async (validateUrl, opens) => {
  vi.mocked(isNativeApp).mockReturnValue(true)
  vi.mocked(confirmAction).mockResolvedValue(true)
  answers.checkToken = { data: { isTokenValid: false, hasDemateAccount: true, validateUrl } }
  const check = onScreen(useTokenCheck)
  await check.run()
  await check.revalidate()
  expect(vi.mocked(startBrokerAuth).mock.calls.map(([address]) => address)).toEqual(opens ? [validateUrl] : [])
  if (!opens) expect(notify).toHaveBeenLastCalledWith('negative', 'Validation URL not available')
})

test('who steps back from the broker’s page sees the token checked anew, unless the checklist was left', async () => {
  vi.mocked(isNativeApp).mockReturnValue(false)
  vi.mocked(confirmAction).mockResolvedValue(true)
  vi.spyOn(window.location, 'assign').mockReturnValue()
  const refused = { isTokenValid: false, hasDemateAccount: true, validateUrl: 'https://broker.example/authorize' }
  for (const [isLeft, status] of [
    [false, 'success'],
    [true, 'error'],
  ] as const) {
    answers.checkToken = { data: refused }
    const check = onScreen(useTokenCheck)
    await check.run()
    void check.revalidate()
    await flushPromises()
    answers.checkToken = { data: { isTokenValid: true } }
    if (isLeft) check.leave()
    showPage('visible')
    await flushPromises()
    expect(check.status.value).toBe(status)
  }
})

test.each([
  [{ data: { success: true } }, 'positive', 'Order Manager request submitted. Our team will review it shortly.'],
  [{ success: false, message: 'Connect a broker first.' }, 'negative', 'Connect a broker first.'],
  [{ data: {} }, 'negative', 'Failed to submit request'],
])('a request for an order manager, answered with %o, ends in a notice', async (answer, kind, text) => {
  answers.requestOrderManager = answer
  await onScreen(useStaticIpCheck).request()
  await flushPromises()
  expect(notify).toHaveBeenCalledExactlyOnceWith(kind, text)
})
