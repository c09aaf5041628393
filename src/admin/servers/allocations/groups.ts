import type { TraderManagerAllocation } from '@/types/traderManager'
import { ALLOCATABLES } from '../widgets/allocatables'

const KNOWN: Partial<Record<string, { label: string; icon: string }>> = ALLOCATABLES

function lookOf(type: string) {
  const known = Object.hasOwn(KNOWN, type) ? KNOWN[type] : undefined
  return known ?? { label: type, icon: 'link' }
}

/**
 * Groups allocations by kind, in the order in which the kinds first appear. An unknown kind goes by the service's name.
 */
export function groupsOf(allocations: readonly TraderManagerAllocation[]) {
  const types = [...new Set(allocations.map(({ allocatable_type }) => allocatable_type))]
  return types.map((type) => ({
    type,
    ...lookOf(type),
    members: allocations.filter(({ allocatable_type }) => allocatable_type === type),
  }))
}
