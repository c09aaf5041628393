import { expect, it } from 'vitest'
import { isStaffRole, ROLE_OPTIONS, roleBadgeClass, roleLabel, STAFF_ROLE_OPTIONS } from './userRoles'

it('reads roles given as numbers or texts, and an unknown one as a plain user', () => {
  expect([1, '3', 9, null].map(roleLabel)).toEqual(['Admin', 'Operations', 'User', 'User'])
  expect(['4', 0].map(roleBadgeClass)).toEqual(['user-role--developer', 'user-role--user'])
  expect(['1', 4, 5, '', 9].map(isStaffRole)).toEqual([true, true, false, false, false])
  expect(ROLE_OPTIONS.length).toBe(5)
  expect(STAFF_ROLE_OPTIONS.at(-1)).toEqual({ label: 'Developer', value: 4 })
})
