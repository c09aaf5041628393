import { STAFF_ROLE_OPTIONS } from '@/shared/catalogues/userRoles'
import type { Field } from '@/shared/forms/fields'

/** The choice of a staff role, for new colleagues and for present ones. */
export const roleField: Field = {
  name: 'role',
  label: 'Role',
  options: STAFF_ROLE_OPTIONS,
  hint: 'Only an Admin can open the admin area, with the support desk and users’ bots and payments.',
}
