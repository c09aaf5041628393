/*
 * Types two staff requests: one lists derivatives page by page, with optional filters sent beside
 * the page fields, and the other fetches a single derivative by its text id.
 */
import type { StaffDerivative } from '../../derivative'
import type { Data, Paged } from '../answers'

export interface DerivativeFilters {
  marketType?: 'index' | 'options'
  isExpired?: boolean
  hasTrade?: boolean
  hasBotTrade?: boolean
  hasUserTrade?: boolean
  search?: string
}

/** Requests of the staff about indices and option contracts. */
export interface AdminDerivativeMethods {
  adminDerivativesList: (body: DerivativeFilters & { per_page: number; page: number }) => Paged<StaffDerivative>
  getDerivative: (body: { id: string }) => Data<StaffDerivative>
}
