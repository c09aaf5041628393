import type { AdminUserMethods } from '@/types/remote/admin/users'
import type { Call } from '../http/context'
import { check, notFound, Refusal } from '../http/refusal'
import type { Serves } from '../http/serves'
import { grantPlan } from '../world/billing/subscriptions'
import { ROLE, type Person } from '../world/people'
import { removeBrokerAccount, removePerson } from '../world/removal'
import { toUserRecord, toUserRow } from '../world/userRecord'
import { staffOnly } from './staffOnly'

export function named({ world, args }: Call): Person {
  const person = world.person(args.number('userId'))
  if (!person) throw notFound('User')
  return person
}

const getUser = (call: Call) => ({ data: toUserRecord(call.world, toUserRow(call.world, named(call))) })

interface Account {
  name: string
  email: string
  role: number
  password: string | null
}

/**
 * Reads an account's fields from the request and refuses invalid ones. `person` is the present owner of the account.
 */
export function accountIn({ world, args }: Call, person?: Person): Account {
  const name = args.text('name') ?? ''
  const email = args.text('email')?.toLowerCase() ?? ''
  const password = args.has('password') ? String(args.fields.password) : null
  const role = args.number('role') ?? person?.role ?? ROLE.user
  const others = [...world.people, ...world.crowd()].filter((other) => other !== person)
  check({
    name: !name && 'The name is required.',
    email:
      (!/^\S+@\S+\.\S+$/.test(email) && 'Enter a valid email address.') ||
      (others.some((other) => other.email === email) && 'This email has an account already.'),
    role: !Object.values<number>(ROLE).includes(role) && 'There is no such role.',
    password: password !== null && password.length < 8 && 'The password needs at least 8 characters.',
  })
  return { name, email, role, password }
}

export function updateUser(call: Call) {
  const person = named(call)
  const { password, ...account } = accountIn(call, person)
  Object.assign(person, account, password !== null && { password })
  return { success: true }
}

export const change = (changes: Partial<Person>) => (call: Call) => {
  Object.assign(named(call), changes)
  return { success: true }
}

/** Locking an account also ends its sessions. */
function lockUser(call: Call) {
  call.sessions.revokeAll(named(call).id)
  return change({ locked: true })(call)
}

export function deleteUser(call: Call) {
  const person = named(call)
  if (person.role === ROLE.admin) throw new Refusal(422, { message: 'Administrators cannot be deleted.' })
  call.sessions.revokeAll(person.id)
  removePerson(call.world, person)
  return { success: true }
}

function updateUserPlan(call: Call) {
  const plan = call.world.plans.find(({ id }) => id === call.args.number('planId'))
  if (!plan) throw notFound('Plan')
  grantPlan(call.world, named(call), plan)
  return { success: true }
}

function deleteUserDemateAccount({ world, args }: Call) {
  const account = world.brokerAccounts.find(({ id }) => id === args.number('id'))
  if (!account) throw notFound('Account')
  removeBrokerAccount(world, account)
  return { success: true }
}

function listPendingUsers({ world }: Call) {
  const waiting = [...world.people, ...world.crowd()].filter(({ approval }) => approval === 'pending')
  return {
    data: {
      users: waiting.map(({ id, name, email, telegram_id, approval: status, created_at }) => ({
        id,
        name,
        email,
        telegram_id,
        status,
        created_at,
      })),
    },
  }
}

/** The staff's steps on users' accounts. */
export const adminUsers: Serves<'admin', keyof AdminUserMethods> = staffOnly({
  getUser: { flat: getUser },
  updateUser: { nested: updateUser },
  lockUser: { nested: lockUser },
  unlockUser: { nested: change({ locked: false }) },
  enableBetaUser: { nested: change({ is_beta: true }) },
  disableBetaUser: { nested: change({ is_beta: false }) },
  deleteUser: { nested: deleteUser },
  updateUserPlan: { nested: updateUserPlan },
  deleteUserDemateAccount: { nested: deleteUserDemateAccount },
  listPendingUsers: { flat: listPendingUsers },
  approveUser: { flat: change({ approval: 'approved' }) },
  rejectUser: { flat: change({ approval: 'rejected' }) },
})
