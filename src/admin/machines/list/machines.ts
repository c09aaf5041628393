import type { Machine, MachineStats, SelfUpdateAnswer } from '@/types/machine'
import { formatTime, toDate } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'

export const isEnterprise = ({ roles }: Machine) => Array.isArray(roles) && roles.includes('enterprise')

export const servicesOf = ({ run }: Machine) =>
  (run ?? '')
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean)

/**
 * The machine's record tells what is installed. The live figures tell what is in use; without them, the record does.
 */
export const liveStats = ({ cpu, ram, cpuUsage, memoryUsage }: Machine, live: MachineStats | null): MachineStats => ({
  cpu: { usage: live?.cpu?.usage ?? cpuUsage, cores: cpu },
  memory: { ...live?.memory, usagePercent: live?.memory?.usagePercent ?? memoryUsage, totalFormatted: ram },
  storage: live?.storage,
  load: { ...live?.load, cores: cpu },
})

export const shortAddress = (address: string) => (address.length > 40 ? `${address.slice(0, 37)}...` : address)

export function updateState({ running, exit_code, error }: SelfUpdateAnswer): { label: string; tone: Tone } {
  if (running) return { label: 'Updating…', tone: 'warn' }
  if (exit_code === 0) return { label: 'Up to date', tone: 'profit' }
  if (exit_code || error) return { label: 'Failed', tone: 'loss' }
  return { label: 'Idle', tone: 'neutral' }
}

/** Tells of an update's times as in "Started 3 Jan 2025, 09:05 pm · took ~2 min". */
export function updateTimes({ started_at, finished_at }: SelfUpdateAnswer): string | null {
  if (!started_at) return null
  const started = toDate(started_at)
  const finished = toDate(finished_at)
  const text = `Started ${formatTime(started_at)}`
  if (!started || !finished) return text
  return `${text} · took ~${Math.max(1, Math.round((finished.getTime() - started.getTime()) / 60_000))} min`
}
