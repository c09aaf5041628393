import type { AllocatableType, AllocationEntry } from '@/types/traderManager'
import type { SearchOption } from './SearchSelect.vue'

/** What can be assigned to a trader manager, in the order in which it is offered. */
export const ALLOCATABLES: Record<AllocatableType, { label: string; icon: string }> = {
  bot: { label: 'Bots', icon: 'smart_toy' },
  user: { label: 'Users', icon: 'person' },
  plan: { label: 'Plans', icon: 'verified' },
  demate_account: { label: 'Demat Accounts', icon: 'account_balance' },
}
export const ALLOCATABLE_TYPES = Object.keys(ALLOCATABLES) as AllocatableType[]

/** What is chosen of each kind. */
export type Chosen = Record<AllocatableType, SearchOption[]>
export const noneChosen = (): Chosen => ({ bot: [], user: [], plan: [], demate_account: [] })

export const entriesOf = (
  type: AllocatableType,
  chosen: readonly SearchOption[],
  priority: number,
): AllocationEntry[] => chosen.map(({ value }) => ({ type, id: value, priority }))
