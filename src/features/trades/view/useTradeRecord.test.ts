import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope, toValue } from 'vue'
import { useChannel } from '@/app/useChannel'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useTradeRecord } from './useTradeRecord'

vi.mock('@/app/useChannel', () => ({ useChannel: vi.fn() }))

function open(id: number, isEnterprise = false) {
  const view = effectScope().run(() => useTradeRecord(id, isEnterprise))
  if (!view) throw new Error('No scope')
  return view
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

const whole = { id: 7, derivativeTimeLogs: {} }

describe('the trade of an address', () => {
  it('is there at once when a list has it, and gets its prices once', async () => {
    const sent = fakeService(() => ({ data: whole }))
    useTradeListStore().items = [{ id: 7 }]
    const { trade, isWhole } = open(7)
    expect(trade.value).toEqual({ id: 7 })
    expect(isWhole.value).toBe(false)
    await flushPromises()
    expect(trade.value).toEqual(whole)
    expect(isWhole.value).toBe(true)
    expect(open(7).trade.value).toEqual(whole)
    expect(sent).toHaveLength(1)
  })

  it('is shown as it was left, and asked for anew when it was open then', async () => {
    fakeService(() => ({ data: { ...whole, isOrderClosed: true } }))
    useTradeListStore().selectTrade({ ...whole, isOrderClosed: false })
    const { trade, loading } = open(7)
    expect(trade.value?.isOrderClosed).toBe(false)
    expect(loading.value).toBe(false)
    await flushPromises()
    expect(trade.value?.isOrderClosed).toBe(true)
  })

  it('is never a trade with another id', async () => {
    fakeService(() => ({ data: { id: 8 } }))
    useTradeListStore().selectTrade({ id: 8 })
    const { trade, failed } = open(7)
    expect(trade.value).toBeNull()
    await flushPromises()
    expect(trade.value).toBe(null)
    expect(failed.value).toBe('This trade could not be loaded')
  })

  it.each([false, true])('stays when a refresh fails, on the enterprise server: %s', async (isEnterprise) => {
    const answers: unknown[] = [{ data: whole }, new Refusal(500)]
    const sent = fakeService(() => answers.shift())
    const { trade, load } = open(7, isEnterprise)
    await flushPromises()
    expect(sent[0]).toMatchObject({
      path: isEnterprise ? '/v1/enterprise-trade' : '/v1/trade',
      body: { method: 'tradeView', data: isEnterprise ? { tradeId: 7 } : { id: 7 } },
    })
    expect(await load()).toBe(false)
    expect(trade.value).toEqual(whole)
  })

  it.each([0, NaN])('is not asked for with the id %s', (id) => {
    const sent = fakeService(() => ({ data: whole }))
    expect(open(id).trade.value).toBeNull()
    expect(sent).toEqual([])
  })

  it('is only polled on the enterprise server, where the user’s own trades may have the same ids', async () => {
    vi.useFakeTimers()
    const sent = fakeService(() => ({ data: { ...whole, isOrderClosed: false, totalPNL: sent.length } }))
    const auth = useAuthStore()
    auth.user.id = 3
    auth.AccountSnapshot = { isMarketOpen: true }
    const { trade } = open(7, true)
    await vi.advanceTimersByTimeAsync(0)
    const line = vi.mocked(useChannel).mock.lastCall
    const channel = toValue(line?.[0])
    if (typeof channel === 'string') line?.[2]?.joined?.(channel)
    await vi.advanceTimersByTimeAsync(12_000)
    vi.useRealTimers()
    expect(channel).toBe(null)
    expect(trade.value?.totalPNL).toBe(3)
  })

  it('is asked for again and again while it is open and there is no live connection', async () => {
    vi.useFakeTimers()
    const answers = [false, false, true].map((isOrderClosed) => ({ data: { ...whole, isOrderClosed, userId: 3 } }))
    const sent = fakeService(() => answers.shift())
    const auth = useAuthStore()
    auth.user.id = 3
    auth.AccountSnapshot = { isMarketOpen: true }
    const { trade } = open(7)
    await vi.advanceTimersByTimeAsync(30_000)
    vi.useRealTimers()
    expect(trade.value?.isOrderClosed).toBe(true)
    expect(sent.length).toBe(3)
  })

  it('moves with its own events, and not with those of other trades or with an older answer', async () => {
    fakeService(() => ({ data: { ...whole, isOrderClosed: false, totalPNL: 1 } }))
    const { trade, load } = open(7)
    await flushPromises()
    const follow = vi.mocked(useChannel).mock.lastCall?.[1]['.trade.updated'] as (event: object) => void
    const loaded = load({ silent: true })
    follow({ trade: { id: 7, totalPNL: 5 } })
    follow({ trade: { id: 8, totalPNL: -900 } })
    expect(trade.value).toMatchObject({ id: 7, totalPNL: 5 })
    await loaded
    expect(trade.value).toMatchObject({ ...whole, totalPNL: 5 })
  })

  it('is asked for anew once its channel is joined: it may have been closed just before', async () => {
    const answers = [false, true].map((isOrderClosed) => ({ data: { ...whole, isOrderClosed } }))
    fakeService(() => answers.shift())
    const { trade } = open(7)
    await flushPromises()
    vi.mocked(useChannel).mock.lastCall?.[2]?.joined?.('trades.open.3')
    await flushPromises()
    expect(trade.value?.isOrderClosed).toBe(true)
  })
})
