import { remoteCall } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { toNumber } from '@/shared/formats/formatters'
import { choices, type FilterField } from '@/shared/forms/fields'
import { useList, type ListQuery } from '@/shared/loads/useList'
import { useOnboardingStore } from '@/stores/onboardingStore'
import type { StepStatus, UserProgressRow } from '@/types/onboarding'

interface ProgressFilters {
  search?: string
  status?: StepStatus
  step_key?: string
}

const STATUSES = choices<StepStatus>({
  pending: 'Pending',
  initiated: 'Initiated',
  completed: 'Completed',
  skipped: 'Skipped',
})

/** The list of users with their progress through the onboarding. */
export function useProgressList() {
  const onboarding = useOnboardingStore()

  const fields = (): FilterField<ProgressFilters>[] => [
    { name: 'search', label: 'Search', kind: 'search', placeholder: 'Search users...' },
    { name: 'status', label: 'Filter by Status', options: STATUSES, clearable: true, keepsPage: true },
    {
      name: 'step_key',
      label: 'Filter by Step',
      options: onboarding.steps.map(({ key, name }) => ({ value: key, label: name })),
      clearable: true,
      keepsPage: true,
    },
  ]

  /** The page that was loaded last. An answer without data leaves it on the screen. */
  let held: { data?: UserProgressRow[]; total?: unknown } = {}

  async function fetchProgress({ filters, page, perPage, isWanted }: ListQuery<ProgressFilters>) {
    const { search, status = null, step_key = null } = filters
    const { data } = await remoteCall('onboarding', 'getUsersProgressList', {
      data: { page, per_page: perPage, status, step_key, ...(search && { search }) },
    })
    const found = data ?? held
    if (isWanted()) held = found
    return { data: found.data, meta: { total: toNumber(found.total) } }
  }

  return useList(fetchProgress, {
    fields,
    perPage: 20,
    label: 'Error fetching users:',
    failureText: always('Failed to load user progress'),
  })
}
