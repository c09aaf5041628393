import type { Numeric } from './api'

/** The record of a user. The client keeps all of it, and the service may send more than is named here. */
export interface SessionUser {
  id: number | string
  name: string
  email: string
  email_verified_at: string
  created_at: string
  role: Numeric
  status?: unknown
  locked?: boolean
  telegram_id: Numeric | null
  google_id: Numeric | null
  /** The detected country, as a name or a two-letter code. */
  country?: string | null
  [more: string]: unknown
}

export interface AuthAnswer {
  token: string
  user: SessionUser
  /** Whether signing in with Google has created the account. */
  is_new_user?: boolean
}

/** The administrator and the user during an impersonation, in which the administrator acts as the user. */
export interface Impersonation {
  admin_id: number | string
  target_user_name: string
  target_user_email: string
  [more: string]: unknown
}

export interface ImpersonationGrant {
  token: string
  user: SessionUser
  impersonating: Impersonation
}

export interface BreadcrumbItem {
  pathname?: string
  title?: string
  description?: string
}

export type DemoUsers = Record<string, { email: string; password: string }>
