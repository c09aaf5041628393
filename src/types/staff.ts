import type { Numeric } from './api'

/** The filters of the list of staff and beta users. */
export interface StaffFilters {
  search?: string
  /** "beta" finds the users who are listed only because of their beta features. */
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
