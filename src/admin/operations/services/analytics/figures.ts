import { percentOf, toNumber } from '@/shared/formats/formatters'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { ServiceLog, ServiceLogOverview } from '@/types/serviceLogs'
import { secondsText } from '../../widgets/secondsText'

export const counted = (value: unknown) => toNumber(value).toLocaleString('en-IN')

/** Tells which share of the services is up. While none is down, the health is full. */
export function healthOf({ totalServices, onlineNow, offlineNow }: ServiceLogOverview): { text: string; tone: Tone } {
  if (!toNumber(offlineNow)) return { text: '100%', tone: 'profit' }
  return { text: `${Math.round(percentOf(onlineNow, totalServices))}%`, tone: 'warn' }
}

export const latencyText = (seconds: unknown) => (toNumber(seconds) > 0 ? secondsText(seconds) : '—')

export function latencyTone(seconds: unknown): Tone {
  if (toNumber(seconds) <= 0) return 'neutral'
  return toNumber(seconds) < 60 ? 'profit' : toNumber(seconds) < 300 ? 'warn' : 'loss'
}

export const uptimeText = (percent: unknown) => (percent === null || percent === undefined ? '—' : `${percent}%`)

export const uptimeTone = (percent: unknown): Tone =>
  gradeOf(percent, [
    [99, 'profit'],
    [95, 'warn'],
    [-Infinity, 'loss'],
  ] as const) ?? 'neutral'

/** How a check stands out in the list: a failed one, and the first success after a failure. */
export function logLook({ status, previousStatus }: Pick<ServiceLog, 'status' | 'previousStatus'>) {
  if (!status) return { value: 'Down', tone: 'loss', icon: 'error' } as const
  if (previousStatus === false) return { value: 'Up', tone: 'profit', icon: 'restore' } as const
  return { value: 'Up', tone: 'neutral', icon: 'check' } as const
}
