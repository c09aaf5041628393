import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import type { Trade } from '@/types/trade'

const MOST_TRADES = 4

const isTradeList = (value: unknown): value is Trade[] =>
  Array.isArray(value) && value.every((entry) => isRecord(entry) && typeof entry.id === 'number')

/** The trades picked for comparison. Users and staff have a selection each; both outlive a sign-out. */
export const useTradeCompareStore = defineStore('tradeCompare', () => {
  const selectedTrades = shallowRef<Trade[]>([])
  const isAdmin = ref(false)

  const selectedCount = computed(() => selectedTrades.value.length)
  const canAddMore = computed(() => selectedCount.value < MOST_TRADES)
  const selectedIds = computed(() => new Set(selectedTrades.value.map((trade) => trade.id)))
  const isSelected = computed(() => (id: number) => selectedIds.value.has(id))
  const storageKey = computed(() => (isAdmin.value ? 'trade_compare_admin' : 'trade_compare_user'))

  function setAdminMode(on: boolean): void {
    isAdmin.value = on
    loadFromStorage()
  }

  function addTrade(trade: Trade): boolean {
    if (!canAddMore.value || isSelected.value(trade.id)) return false
    select([...selectedTrades.value, trade])
    return true
  }

  function removeTrade(id: number): void {
    select(selectedTrades.value.filter((trade) => trade.id !== id))
  }

  function clearAll(): void {
    select([])
  }

  function select(trades: Trade[]): void {
    selectedTrades.value = trades
    saveToStorage()
  }

  function loadFromStorage(): void {
    selectedTrades.value = []
    try {
      const stored: unknown = JSON.parse(localStorage.getItem(storageKey.value) ?? '[]')
      if (isTradeList(stored)) selectedTrades.value = stored.slice(0, MOST_TRADES)
    } catch (error) {
      logFailure(error, 'Error loading trade comparison from storage:')
    }
  }

  function saveToStorage(): void {
    try {
      localStorage.setItem(storageKey.value, JSON.stringify(selectedTrades.value))
    } catch (error) {
      logFailure(error, 'Error saving trade comparison to storage:')
    }
  }

  return {
    selectedTrades,
    isAdmin,
    selectedCount,
    canAddMore,
    isSelected,
    storageKey,
    setAdminMode,
    addTrade,
    removeTrade,
    clearAll,
    loadFromStorage,
    saveToStorage,
  }
})
