import type { Numeric } from '@/types/api'

export type UserRole = 1 | 2 | 3 | 4 | 5

const ROLES: Record<UserRole, { label: string; badge: string }> = {
  1: { label: 'Admin', badge: 'user-role--admin' },
  2: { label: 'Support', badge: 'user-role--support' },
  3: { label: 'Operations', badge: 'user-role--operations' },
  4: { label: 'Developer', badge: 'user-role--developer' },
  5: { label: 'User', badge: 'user-role--user' },
}

const ORDER: UserRole[] = [1, 2, 3, 4, 5]
const USER: UserRole = 5

const knownRole = (role: unknown): UserRole => ORDER.find((known) => String(known) === String(role).trim()) ?? USER

export const ROLE_OPTIONS = ORDER.map((value) => ({ label: ROLES[value].label, value }))
export const STAFF_ROLE_OPTIONS = ROLE_OPTIONS.filter(({ value }) => value !== USER)

/** Roles come as numbers or as texts; an unknown one counts as a plain user's. */
export const roleLabel = (role?: Numeric | null) => ROLES[knownRole(role)].label
export const roleBadgeClass = (role?: Numeric | null) => ROLES[knownRole(role)].badge
export const isStaffRole = (role?: Numeric | null) => knownRole(role) !== USER
