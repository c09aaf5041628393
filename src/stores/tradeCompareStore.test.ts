import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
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
  const storage = { isFull: true, text: '[{"id":9}]' }
  vi.stubGlobal('localStorage', {
    getItem: () => storage.text,
    setItem(_: string, text: string) {
      if (storage.isFull) throw new Error('full')
      storage.text = text
    },
  })
  store.loadFromStorage()
  store.removeTrade(9)
  trades(2).forEach(store.addTrade)
  store.setAdminMode(false)
  expect(ids()).toEqual([2])
  storage.isFull = false
  trades(3).forEach(store.addTrade)
  expect(JSON.parse(storage.text)).toEqual(trades(2, 3))
})

test('a full storage leaves the selection as changed', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('localStorage', {
    setItem: () => {
      throw new Error('full')
    },
  })
  expect(trades(1).map(useTradeCompareStore().addTrade)).toEqual([true])
  expect(ids()).toEqual([1])
  expect(log).toHaveBeenCalledWith('Error saving trade comparison to storage:', expect.any(Error))
})
