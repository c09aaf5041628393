import { computed, ref, type Ref } from 'vue'
import type { Trade } from '@/types/trade'

const isProfit = (trade: Trade) => trade.hasProfit === true

/** The groups of trades that one press picks, in the words of the dialog. */
const GROUPS = [
  { title: 'Select All', what: 'open trades', takes: () => true },
  { title: 'All Profit Trades', what: 'profitable trades', takes: isProfit },
  { title: 'All Loss Trades', what: 'loss-making trades', takes: (trade: Trade) => !isProfit(trade) },
]

/** Keeps which trades of a list are picked, one by one or by group. Only trades that the list still holds count. */
export function useTradeSelection(trades: Readonly<Ref<readonly Trade[]>>) {
  const ids = ref(new Set<number>())

  const selected = computed(() => trades.value.filter(({ id }) => ids.value.has(id)))
  const groups = computed(() =>
    GROUPS.map(({ title, what, takes }) => {
      const members = trades.value.filter(takes)
      return {
        title,
        caption: `Select all ${members.length} ${what}`,
        members,
        on: members.length > 0 && members.every(({ id }) => ids.value.has(id)),
      }
    }),
  )

  function pick(members: readonly Trade[], on: boolean): void {
    for (const { id } of members) {
      if (on) ids.value.add(id)
      else ids.value.delete(id)
    }
  }

  return {
    selected,
    groups,
    isSelected: ({ id }: Trade) => ids.value.has(id),
    pick,
    clear: () => ids.value.clear(),
  }
}
