import type { AllocatableType, AllocationEntry } from '@/types/traderManager'

/** The kinds of things that can be assigned to a trader manager, in the order in which they are offered. */
export const ALLOCATABLES: Record<AllocatableType, { label: string; icon: string }> = {
  bot: { label: 'Bots', icon: 'smart_toy' },
  user: { label: 'Users', icon: 'person' },
  plan: { label: 'Plans', icon: 'verified' },
  demate_account: { label: 'Demat Accounts', icon: 'account_balance' },
}
export const ALLOCATABLE_TYPES = Object.keys(ALLOCATABLES) as AllocatableType[]

/** The chosen ids of each kind. */
export type Chosen = Record<AllocatableType, number[]>
export const noneChosen = (): Record<AllocatableType, never[]> => ({ bot: [], user: [], plan: [], demate_account: [] })

export const entriesOf = (type: AllocatableType, chosen: readonly number[], priority: number): AllocationEntry[] =>
  chosen.map((id) => ({ type, id, priority }))
