import type { TraderManagerAllocation } from '@/types/traderManager'
import { ALLOCATABLES } from '../widgets/allocatables'

/**
 * Groups allocations by kind, in the order in which the kinds first appear. An unknown kind goes by the service's name.
 */
export function groupsOf(allocations: readonly TraderManagerAllocation[]) {
  const known: Partial<Record<string, { label: string; icon: string }>> = ALLOCATABLES
  const types = [...new Set(allocations.map(({ allocatable_type }) => allocatable_type))]
  return types.map((type) => ({
    type,
    ...((Object.hasOwn(known, type) && known[type]) || { label: type, icon: 'link' }),
    members: allocations.filter(({ allocatable_type }) => allocatable_type === type),
  }))
}
