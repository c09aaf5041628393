import { formatPercent, magnitude } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Marker } from '../../dashboards/widgets/HeadMarkers.vue'
import type { Metric } from '../../dashboards/widgets/MetricStrip.vue'
import { usageTone } from '../../operations/widgets/queueFigures'
import { CPU_WARNING, type MachineSource } from './figures'

type CountOf = (source: MachineSource) => number
const sum = (sources: readonly MachineSource[], countOf: CountOf) =>
  sources.reduce((total, source) => total + countOf(source), 0)

const failedOf: CountOf = ({ summary }) => summary?.failed ?? 0

export function markersOf(sources: readonly MachineSource[]): Marker[] {
  const active = sources.filter(({ isActive }) => isActive).length
  const failed = sum(sources, failedOf)
  return [
    { value: `${active}/2 Active`, tone: active === sources.length ? 'profit' : 'loss' },
    failed > 0
      ? { value: `${magnitude.whole(failed)} failed`, tone: 'warn' }
      : { value: 'No failures', tone: 'profit' },
  ]
}

const COUNTS: { label: string; countOf: CountOf; tone?: 'warn' | 'loss' }[] = [
  { label: 'Queues', countOf: ({ queues }) => queues.length },
  { label: 'Pending', countOf: ({ summary }) => summary?.pending ?? 0, tone: 'warn' },
  { label: 'Failed', countOf: failedOf, tone: 'loss' },
  { label: 'Workers', countOf: ({ summary }) => summary?.workers ?? 0 },
]

/** Tells how much work a part of the service has, and how busy its machine is. */
export function figuresOf({
  queues,
  summary,
  machine,
}: MachineSource): { label: string; value: string; tone?: Tone }[] {
  const { pending = 0, failed = 0, workers = 0 } = summary ?? {}
  const usage = machine?.cpu?.usage
  return [
    { label: 'Queues', value: magnitude.whole(queues.length) },
    { label: 'Pending', value: magnitude.whole(pending), tone: pending > 0 ? 'warn' : undefined },
    { label: 'Workers', value: magnitude.whole(workers) },
    { label: 'Failed', value: magnitude.whole(failed), tone: failed > 0 ? 'loss' : undefined },
    {
      label: 'CPU',
      value: formatPercent(usage, { decimals: 1, missing: '—%' }),
      tone: usageTone(usage, CPU_WARNING),
    },
    { label: 'RAM', value: machine?.memory?.usedFormatted ?? '—' },
  ]
}

/** Adds up the figures of both parts of the service, with the share of each part in the line below. */
export function headlineOf(sources: readonly MachineSource[]): Metric[] {
  const counts = COUNTS.map(({ label, countOf, tone }): Metric => {
    const total = sum(sources, countOf)
    const shares = sources.map((source) => `${magnitude.whole(countOf(source))} ${source.source}`)
    return { label, value: magnitude.whole(total), tone: total > 0 ? tone : undefined, lines: [[shares.join(' · ')]] }
  })
  const usages = sources.map(({ title, machine }): Metric => {
    const { cpu, memory } = machine ?? {}
    return {
      label: `${title} CPU`,
      value: formatPercent(cpu?.usage, { decimals: 1 }),
      tone: usageTone(cpu?.usage, CPU_WARNING),
      lines: [[`${cpu?.cores ?? '—'} cores`, `· RAM ${memory?.usedFormatted ?? '—'}`]],
    }
  })
  return [...counts, ...usages]
}
