import type { QueueSource } from '@/types/machineDashboard'
import type { AdminMachineMethods } from '@/types/remote/admin/machines'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { isoText } from '../world/calendar'
import { allot, allottedUsers, disAllot } from '../world/machines/allotments'
import { historyOf, logOf, programsOf, snapshotOf } from '../world/machines/dashboard'
import { isEnterprise, machineNamed } from '../world/machines/records'
import { selfUpdateOf, startSelfUpdate } from '../world/machines/selfUpdates'
import { emptyQueue } from '../world/operations/backlog'
import type { Machine } from '../world/operations/machines'
import { processPrefix, startProgram } from '../world/operations/supervisor'
import { everybody } from '../world/platform'
import { staffOnly } from './staffOnly'

function enterpriseMachine({ args }: Call<'machine'>): Machine {
  const machine = machineNamed(args.text('machine'))
  if (!machine) throw notFound('Machine')
  check({ machine: !isEnterprise(machine) && `${machine.name} is no enterprise machine.` })
  return machine
}

function listEnterpriseAllottedUsers({ world, args }: Call<'machine'>) {
  const machine = machineNamed(args.text('machine'))
  return { data: machine && isEnterprise(machine) ? allottedUsers(world) : { allotted_users: [], total_bots: 0 } }
}

function enterpriseAllotUser(call: Call<'machine' | 'email' | 'user_id'>) {
  const { name } = enterpriseMachine(call)
  const { world, args } = call
  const email = args.text('email')?.toLowerCase()
  const person = args.has('user_id')
    ? world.person(args.number('user_id'))
    : everybody(world).find((one) => one.email?.toLowerCase() === email)
  const isOther = Boolean(person && email && person.email?.toLowerCase() !== email)
  const isThere = person?.isEnterpriseAllotted ?? false
  check({
    user:
      ((!person || isOther) && 'No user on the hub matches this.') ||
      (isThere && `${person?.name} is on this machine already.`),
  })
  if (!person) throw notFound('User')
  allot(world, person)
  return { data: { success: true, message: `${person.name} now has a place on ${name}.` } }
}

function enterpriseDisAllotUser(call: Call<'machine' | 'user_id'>) {
  const { name } = enterpriseMachine(call)
  const person = call.world.person(call.args.number('user_id'))
  if (!person?.isEnterpriseAllotted) throw notFound('Allotted user')
  disAllot(call.world, person)
  return { data: { success: true, message: `${person.name} and their bots are gone from ${name}.` } }
}

const sourceIn = ({ args }: Call<'source'>): QueueSource => (args.text('source') === 'market' ? 'market' : 'hub')

function adminMachineDashboardHistory({ world, args }: Call<'hours'>) {
  const hours = Math.min(48, Math.max(1, args.number('hours') ?? 24))
  return { data: { history: { hub: historyOf(world, 'hub', hours), market: historyOf(world, 'market', hours) } } }
}

function adminMachineDashboardFlushQueue(call: Call<'source' | 'queue_name'>) {
  const source = sourceIn(call)
  const name = call.args.text('queue_name')
  const program = programsOf(call.world, source).find(({ queue }) => queue === name)
  if (!program) return { data: { success: false, message: `There is no such queue on ${source}.` } }
  emptyQueue(call.world, program)
  return { data: { success: true, message: `${program.queue} flushed on ${source}` } }
}

/** A reload also starts programs that have stopped. */
function adminMachineDashboardReloadSupervisor(call: Call<'source'>) {
  for (const program of programsOf(call.world, sourceIn(call))) startProgram(call.world, program)
  return { data: { success: true } }
}

function adminMachineDashboardLog(call: Call<'source' | 'program_name' | 'lines'>) {
  const { world, args } = call
  const program = programsOf(world, sourceIn(call)).find((one) => processPrefix(one) === args.text('program_name'))
  if (!program) throw notFound('Program')
  return { data: { log: logOf(world, program, Math.min(1000, args.number('lines') ?? 500)) } }
}

export const adminMachines: Serves<'admin', keyof AdminMachineMethods> = staffOnly({
  triggerEnterpriseSelfUpdate: {
    flat: (call: Call<'machine'>) => ({ data: startSelfUpdate(call.world, enterpriseMachine(call)) }),
  },
  enterpriseSelfUpdateStatus: {
    flat: (call: Call<'machine'>) => ({ data: selfUpdateOf(call.world, enterpriseMachine(call)) }),
  },
  listEnterpriseAllottedUsers: { flat: listEnterpriseAllottedUsers },
  enterpriseAllotUser: { flat: enterpriseAllotUser },
  enterpriseDisAllotUser: { flat: enterpriseDisAllotUser },
  adminMachineDashboard: {
    flat: ({ world }: Call) => ({
      data: { hub: snapshotOf(world, 'hub'), market: snapshotOf(world, 'market'), timestamp: isoText(world.now()) },
    }),
  },
  adminMachineDashboardHistory: { nested: adminMachineDashboardHistory },
  adminMachineDashboardFlushQueue: { nested: adminMachineDashboardFlushQueue },
  adminMachineDashboardReloadSupervisor: { nested: adminMachineDashboardReloadSupervisor },
  adminMachineDashboardLog: { nested: adminMachineDashboardLog },
})
