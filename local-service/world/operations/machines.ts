import type { MachineStats } from '@/types/machine'
import { between, chance } from '../random'
import type { World } from '../world'
import { workersAt } from './backlog'
import type { RunningProgram } from './operations'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 1440 * MINUTE

export type MachineKey = 'orvix-hub' | 'orvix-node-2' | 'orvix-node-3' | 'orvix-enterprise-1'

export interface Machine {
  key: MachineKey
  name: string
  cores: number
  memoryMb: number
  storageGb: number
}

/** The first machine is the one that answers the client. */
export const MACHINES: readonly [Machine, ...Machine[]] = [
  { key: 'orvix-hub', name: 'Orvix Hub', cores: 8, memoryMb: 32_768, storageGb: 320 },
  { key: 'orvix-node-2', name: 'Orvix Node 2', cores: 4, memoryMb: 16_384, storageGb: 160 },
  { key: 'orvix-enterprise-1', name: 'Orvix Enterprise 1', cores: 4, memoryMb: 8_192, storageGb: 80 },
]

/** A machine that is switched off until it is needed. */
export const SPARE_MACHINE: Machine = {
  key: 'orvix-node-3',
  name: 'Orvix Node 3',
  cores: 4,
  memoryMb: 16_384,
  storageGb: 160,
}

export const CURRENT_MACHINE = MACHINES[0]

/** What a program's processes use: CPU in percent of one core. */
export function useOf(world: World, program: RunningProgram, at = world.now()) {
  const workers = workersAt(program, at)
  const draw = (time: number) => chance(world.seed, time, program.key.length, workers)
  return {
    cpu_percent: Math.round(workers * between(draw(at / MINUTE), 3, 22) * 10) / 10,
    memory_mb: Math.round(
      workers * (program.override?.memory_mb ?? program.memoryMb) * between(draw(at / HOUR), 0.2, 0.35),
    ),
    process_count: workers,
  }
}

const sizeText = (gb: number) => `${gb.toFixed(1)} GB`
const shareOf = (used: number, total: number) => Math.min(100, Math.round((used / total) * 1000) / 10)
const inUse = (used: number, total: number) => ({
  usagePercent: shareOf(used, total),
  usedFormatted: sizeText(used),
  totalFormatted: sizeText(total),
})

export function uptimeText(milliseconds: number): string {
  const days = Math.floor(milliseconds / DAY)
  const clock = new Date(milliseconds % DAY).toISOString().slice(11, 19)
  return days ? `${days} ${days === 1 ? 'day' : 'days'}, ${clock}` : clock
}

/** The load of a machine, which follows from what its programs do. */
export function statsOf(world: World, machine: Machine, at = world.now()): MachineStats {
  const { cores, name, memoryMb, storageGb } = machine
  const usage = (time: number) => {
    const uses = world.operations.programs
      .filter((program) => program.machine === machine.key)
      .map((program) => useOf(world, program, time))
    const sum = (key: 'cpu_percent' | 'memory_mb') => uses.reduce((total, use) => total + use[key], 0)
    const own = between(chance(world.seed, time / MINUTE, cores, storageGb), 3, 12)
    return { cpu: Math.min(100, own + sum('cpu_percent') / cores), memory: sum('memory_mb') + memoryMb * 0.12 }
  }
  const loadOver = (minutes: number) => {
    const shares = Array.from({ length: minutes }, (_, ago) => usage(at - ago * MINUTE).cpu)
    return Math.round((shares.reduce((total, share) => total + share, 0) / minutes) * cores) / 100
  }
  const load = loadOver(1)
  const { cpu, memory } = usage(at)
  return {
    uptime: uptimeText(at - startedAt(world, machine)),
    cpu: { usage: Math.round(cpu * 10) / 10, cores },
    memory: inUse(memory / 1024, memoryMb / 1024),
    storage: inUse(storageGb * 0.46, storageGb),
    load: { '1min': load, '5min': loadOver(5), '15min': loadOver(15), cores, percent1min: shareOf(load, cores) },
    machine: { name },
  }
}

/** The time of the machine's last start: some days before the world began, unless it was restarted. */
export const startedAt = ({ operations }: World, { key, cores }: Machine) =>
  operations.bootedAt.get(key) ?? operations.beganAt - (cores + 3) * DAY - 5 * HOUR
