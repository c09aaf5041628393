import type { Numeric } from './api'

/** What the list of staff and beta users can be narrowed by. */
export interface StaffFilters {
  search?: string
  /** `beta` are the accounts that are here for their beta features alone. */
  role?: number | 'beta'
  locked?: boolean
  isBeta?: boolean
}

export interface StaffStats {
  total?: Numeric
  admins?: Numeric
  beta?: Numeric
  locked?: Numeric
}
