import { Hono } from 'hono'
import type { MachineMethods } from '@/types/remote/machine'
import type { MachineConnectionPaths } from '@/types/remote/paths/machines'
import type { Call, Env } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { standInPage } from '../http/standInPage'
import { connectionsOf } from '../world/machines/connections'
import { ALL_MACHINES, machineNamed, toMachineRecord } from '../world/machines/records'
import { CURRENT_MACHINE, SPARE_MACHINE, statsOf } from '../world/operations/machines'
import { staffOnly } from './staffOnly'

function machineStatsByKey({ world, args }: Call<'machine_key'>) {
  const asked = machineNamed(args.text('machine_key'))
  if (!asked) throw notFound('Machine')
  if (asked === SPARE_MACHINE) return { data: { error: `${asked.name} does not answer.` } }
  return { data: statsOf(world, asked) }
}

export const machine: Serves<'machine', keyof MachineMethods> = staffOnly({
  listMachines: {
    flat: ({ world, origin }: Call) => ({
      data: {
        machines: ALL_MACHINES.map((one) => toMachineRecord(world, one, origin)),
        currentMachineKey: CURRENT_MACHINE.key,
      },
    }),
  },
  machineStatsByKey: { nested: machineStatsByKey },
})

export const machineConnectionPaths: ServesPaths<keyof MachineConnectionPaths> = {
  'GET /admin/machine-connections': ({ world }) => connectionsOf(world),
}

/** Stands in for a machine's sign-in page and control panel. */
export const machinePages = new Hono<Env>().get('/:key/:page{sign-in|panel}', (context) => {
  const name = machineNamed(context.req.param('key'))?.name ?? 'A machine'
  return context.html(standInPage(name, 'another machine', [{ text: 'Back', link: '/admin/machines' }]))
})
