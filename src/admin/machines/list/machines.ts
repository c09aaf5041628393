import type { Machine, MachineStats, SelfUpdateAnswer } from '@/types/machine'
import { formatTime, toDate } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'

export const isEnterprise = ({ roles }: Machine) => Array.isArray(roles) && roles.includes('enterprise')

export const servicesOf = ({ run }: Machine) =>
  (run ?? '')
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean)

/** What is installed is known of the machine; what is in use is from its own figures, else as old as the list. */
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
  return (exit_code ?? error) ? { label: 'Failed', tone: 'loss' } : { label: 'Idle', tone: 'neutral' }
}

/** "Started 3 Jan 2025, 09:05 pm · took ~2 min" */
export function updateTimes({ started_at, finished_at }: SelfUpdateAnswer): string | null {
  if (!started_at) return null
  const started = toDate(started_at)
  const finished = toDate(finished_at)
  const text = `Started ${formatTime(started_at)}`
  if (!started || !finished) return text
  return `${text} · took ~${Math.max(1, Math.round((finished.getTime() - started.getTime()) / 60_000))} min`
}
