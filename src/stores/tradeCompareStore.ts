import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { onDraftsForgotten, ownerHere } from '@/shared/forms/keptDrafts'
import type { Trade } from '@/types/trade'

/** How many trades can be compared at once. */
export const MOST_COMPARED = 4

const isTradeList = (value: unknown): value is Trade[] =>
  Array.isArray(value) && value.every((entry) => isRecord(entry) && typeof entry.id === 'number')

/**
 * The trades picked for comparison. Users and staff have a selection each; both outlive a sign-out, but only the person
 * who picked the trades sees them again.
 */
export const useTradeCompareStore = defineStore('tradeCompare', () => {
  const selectedTrades = shallowRef<Trade[]>([])
  const isAdmin = ref(false)

  const selectedCount = computed(() => selectedTrades.value.length)
  const canAddMore = computed(() => selectedCount.value < MOST_COMPARED)
  const selectedIds = computed(() => new Set(selectedTrades.value.map((trade) => trade.id)))
  const isSelected = computed(() => (id: number) => selectedIds.value.has(id))
  const storageKey = computed(() => (isAdmin.value ? 'trade_compare_admin' : 'trade_compare_user'))
  const ownerKey = computed(() => `${storageKey.value}_owner`)

  function setAdminMode(on: boolean): void {
    isAdmin.value = on
    loadFromStorage()
  }

  /** Selections that could not be stored, by their storage key. They count until one can be stored. */
  const unsaved = new Map<string, Trade[]>()
  onDraftsForgotten(() => unsaved.clear())

  // Another tab may have changed the selection: each change is made to what is stored by now.
  function addTrade(trade: Trade): boolean {
    loadFromStorage()
    if (!canAddMore.value || isSelected.value(trade.id)) return false
    select([...selectedTrades.value, trade])
    return true
  }

  function removeTrade(id: number): void {
    loadFromStorage()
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
    selectedTrades.value = unsaved.get(storageKey.value) ?? storedTrades()
  }

  function storedTrades(): Trade[] {
    try {
      // A selection that was made before owners were noted has none.
      const owner = localStorage.getItem(ownerKey.value)
      if (owner && owner !== ownerHere()) return []
      const stored: unknown = JSON.parse(localStorage.getItem(storageKey.value) ?? '[]')
      return isTradeList(stored) ? stored.slice(0, MOST_COMPARED) : []
    } catch (error) {
      logFailure(error, 'Error loading trade comparison from storage:')
      return []
    }
  }

  function saveToStorage(): void {
    try {
      localStorage.setItem(storageKey.value, JSON.stringify(selectedTrades.value))
      localStorage.setItem(ownerKey.value, ownerHere())
      unsaved.delete(storageKey.value)
    } catch (error) {
      unsaved.set(storageKey.value, selectedTrades.value)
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
