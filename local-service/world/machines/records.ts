import type { Machine as MachineRecord } from '@/types/machine'
import {
  CURRENT_MACHINE,
  MACHINES,
  SPARE_MACHINE,
  statsOf,
  type Machine,
  type MachineKey,
} from '../operations/machines'
import type { World } from '../world'

interface Duties {
  /** The machine's part among the others. */
  type: 'hub' | 'hub_market' | 'market'
  run: string
  roles: string[]
}

const DUTIES: Record<MachineKey, Duties> = {
  'orvix-hub': { type: 'hub_market', run: 'api, websocket, queues, market feed', roles: ['hub', 'market'] },
  'orvix-node-2': { type: 'market', run: 'queues, support assistant', roles: ['node'] },
  'orvix-node-3': { type: 'market', run: '', roles: ['node'] },
  'orvix-enterprise-1': { type: 'hub', run: 'api, queues', roles: ['enterprise'] },
}

export const ALL_MACHINES = [...MACHINES, SPARE_MACHINE]
export const machineNamed = (key: string | null) => ALL_MACHINES.find((machine) => machine.key === key)
export const dutiesOf = ({ key }: Machine) => DUTIES[key]
export const isEnterprise = (machine: Machine) => dutiesOf(machine).roles.includes('enterprise')
export const ipOf = (machine: Machine) => `198.51.100.${10 + ALL_MACHINES.indexOf(machine)}`

/** The machine's record. The pages at `origin` stand in for those of the machine itself. */
export function toMachineRecord(world: World, machine: Machine, origin: string): MachineRecord {
  const { key, name, cores, memoryMb } = machine
  const isOn = machine !== SPARE_MACHINE
  const { cpu, memory } = isOn ? statsOf(world, machine) : {}
  const isCurrent = machine === CURRENT_MACHINE
  const { run, roles } = dutiesOf(machine)
  return {
    key,
    name,
    run,
    roles,
    isCurrent,
    status: isOn,
    ip: ipOf(machine),
    domain: `${key}.orvixbot.example`,
    cpu: cores,
    ram: `${memoryMb / 1024} GB`,
    processCore: isCurrent ? 0 : null,
    cpuUsage: cpu?.usage ?? null,
    memoryUsage: memory?.usagePercent ?? null,
    magicLoginUrl: isOn && !isCurrent ? `${origin}/auth/machines/${key}/sign-in?code=made-up` : null,
    ...(isOn && {
      aaPanelLoginUrl: `${origin}/auth/machines/${key}/panel`,
      aaPanelUsername: 'orvix',
      aaPanelPassword: `made-up-${key}`,
    }),
  }
}
