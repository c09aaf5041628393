import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { useTradeCompareStore } from './tradeCompareStore'
import { forgetUserData } from './userData'

const ids = () => useTradeCompareStore().selectedTrades.map((trade) => trade.id)
const trades = (...list: number[]) => list.map((id) => ({ id, derivativeName: `Contract ${id}` }))

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

test('holds four trades at most, each once', () => {
  const store = useTradeCompareStore()
  expect(trades(1, 2, 2, 3, 4, 5).map((trade) => store.addTrade(trade))).toEqual([true, true, false, true, true, false])
  expect(ids()).toEqual([1, 2, 3, 4])
  store.removeTrade(2)
  expect(store.canAddMore).toBe(true)
  expect(store.selectedCount).toBe(3)
  expect(store.isSelected(2)).toBe(false)
  expect(store.isSelected(3)).toBe(true)
})

test('users and staff have their own selection, which survives reload and sign-out', () => {
  const store = useTradeCompareStore()
  store.setAdminMode(false)
  trades(1, 2).forEach(store.addTrade)
  store.setAdminMode(true)
  expect(ids()).toEqual([])
  trades(7).forEach(store.addTrade)
  forgetUserData('other-user')

  setActivePinia(createPinia())
  useTradeCompareStore().setAdminMode(false)
  expect(useTradeCompareStore().selectedTrades).toEqual(trades(1, 2))
  useTradeCompareStore().setAdminMode(true)
  expect(ids()).toEqual([7])
  useTradeCompareStore().clearAll()
  expect(localStorage.getItem('trade_compare_admin')).toBe('[]')
})

test('a selection waits for whoever made it, and nobody else in this browser sees it', () => {
  const store = useTradeCompareStore()
  const seenBy = (person: string) => {
    keepDraftsOf(person)
    store.loadFromStorage()
    return ids()
  }
  seenBy('11')
  trades(1, 2).forEach(store.addTrade)
  expect(['12', '', '11'].map(seenBy)).toEqual([[], [], [1, 2]])
  keepDraftsOf('')
})

test.each([
  ['six trades', JSON.stringify(trades(1, 2, 3, 4, 5, 6)), [1, 2, 3, 4], 0],
  ['no JSON', '[{"id":', [], 1],
  ['a record', '{"id":1}', [], 0],
  ['entries that are no trades', '[null, 3]', [], 0],
])('reads stored text: %s', (_, text, expected, logged) => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  localStorage.setItem('trade_compare_user', text)
  useTradeCompareStore().loadFromStorage()
  expect(ids()).toEqual(expected)
  expect(log).toHaveBeenCalledTimes(logged)
  expect(localStorage.getItem('trade_compare_user')).toBe(text)
})

test('two tabs change the same selection', () => {
  const one = useTradeCompareStore(createPinia())
  const other = useTradeCompareStore(createPinia())
  trades(1, 2).forEach(one.addTrade)
  trades(3).forEach(other.addTrade)
  one.removeTrade(1)
  expect(one.selectedTrades).toEqual(trades(2, 3))
  trades(4, 5).forEach(other.addTrade)
  expect(one.addTrade({ id: 6 })).toBe(false)
  expect(one.selectedTrades).toEqual(trades(2, 3, 4, 5))
})

test('a selection that could not be stored counts in place of the stored one until it can be', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const store = useTradeCompareStore()
  trades(1).forEach(store.addTrade)
  const stored = new Map([['trade_compare_user', '[{"id":9}]']])
  let isFull = true
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem(key: string, text: string) {
      if (isFull) throw new Error('full')
      stored.set(key, text)
    },
  })
  store.loadFromStorage()
  store.removeTrade(9)
  trades(2).forEach(store.addTrade)
  store.setAdminMode(false)
  expect(ids()).toEqual([2])
  isFull = false
  trades(3).forEach(store.addTrade)
  expect(JSON.parse(stored.get('trade_compare_user') ?? '')).toEqual(trades(2, 3))
})

test('a full storage leaves the selection as changed, for the person who changed it', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('localStorage', {
    setItem: () => {
      throw new Error('full')
    },
  })
  expect(trades(1).map(useTradeCompareStore().addTrade)).toEqual([true])
  expect(ids()).toEqual([1])
  expect(log).toHaveBeenCalledWith('Error saving trade comparison to storage:', expect.any(Error))
  keepDraftsOf('12')
  useTradeCompareStore().loadFromStorage()
  expect(ids()).toEqual([])
  keepDraftsOf('')
})
