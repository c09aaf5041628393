import { STAFF_ROLE_OPTIONS } from '@/shared/catalogues/userRoles'
import type { FilterField } from '@/shared/forms/fields'
import type { StaffFilters } from '@/types/staff'

export const staffFilters: FilterField<StaffFilters>[] = [
  {
    name: 'search',
    label: 'Search',
    kind: 'search',
    placeholder: 'Search name, email, telegram or ID',
    wait: 350,
    wide: true,
  },
  {
    name: 'role',
    label: 'Role',
    all: 'All roles',
    options: [...STAFF_ROLE_OPTIONS, { label: 'Beta only', value: 'beta' }],
  },
  {
    name: 'locked',
    label: 'Status',
    all: 'Any status',
    options: [
      { label: 'Active', value: false },
      { label: 'Locked', value: true },
    ],
  },
  {
    name: 'isBeta',
    label: 'Beta',
    all: 'Beta: any',
    options: [
      { label: 'Beta: on', value: true },
      { label: 'Beta: off', value: false },
    ],
  },
]
