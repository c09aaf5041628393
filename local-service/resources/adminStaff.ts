import type { AdminStaffMethods } from '@/types/remote/admin/staff'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { createPerson, isStaff, ROLE, type Person } from '../world/people'
import { toUserRecord, toUserRow } from '../world/userRecord'
import { accountIn, change, deleteUser, named, updateUser } from './adminUsers'
import { pageOf, selected, type ListRules } from './lists'
import { staffOnly } from './staffOnly'

const RULES: ListRules<Person> = {
  searched: ({ id, name, email, telegram_id }) => [id, name, email, telegram_id],
  filters: {
    role: (person, value) => (value === 'beta' ? !isStaff(person) : String(person.role) === value),
    locked: ({ locked }, value) => String(locked) === value,
    isBeta: ({ is_beta }, value) => String(is_beta) === value,
  },
}

/** Lists the staff, administrators first, and after them the users with beta features. */
function staffList({ world, args }: Call) {
  const everybody = [...world.people, ...world.crowd()]
    .filter((person) => isStaff(person) || person.is_beta)
    .sort((one, other) => one.role - other.role)
  const { data, meta } = pageOf(selected(everybody, args, RULES), args, 100)
  const count = (passes: (person: Person) => boolean) => everybody.filter(passes).length
  return {
    data: data.map((person) => toUserRecord(world, toUserRow(world, person))),
    meta,
    stats: {
      total: count(isStaff),
      admins: count(({ role }) => role === ROLE.admin),
      beta: count((person) => !isStaff(person)),
      locked: count(({ locked }) => locked),
    },
  }
}

const extrasIn = ({ args }: Call) => ({
  telegram_id: args.text('telegram_id'),
  is_beta: args.flag('is_beta') ?? false,
})

function createStaff(call: Call) {
  const { world } = call
  const { password, ...account } = accountIn(call)
  const created_at = new Date(world.now()).toISOString()
  world.people.push(
    createPerson({
      id: world.nextId(),
      ...account,
      ...extrasIn(call),
      password: password ?? '',
      plan: null,
      created_at,
    }),
  )
  return { success: true }
}

function updateStaff(call: Call) {
  const person = named(call)
  updateUser(call)
  Object.assign(person, extrasIn(call))
  return { success: true }
}

/** The local service sends no mail: it only accepts the invitation. */
function sendStaffInvite(call: Call) {
  named(call)
  return { success: true }
}

/** The accounts of the staff and of users with beta features. */
export const adminStaff: Serves<'admin', keyof AdminStaffMethods> = staffOnly({
  staffList: { nested: staffList },
  createStaff: { nested: createStaff },
  updateStaff: { nested: updateStaff },
  sendStaffInvite: { nested: sendStaffInvite },
  removeStaff: { nested: change({ role: ROLE.user, is_beta: false }) },
  deleteStaff: { nested: deleteUser },
})
