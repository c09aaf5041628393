import { percentOf } from '@/shared/formats/formatters'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { ServiceStatus } from '@/types/serviceStatus'

/** The tones by the percentage of services that are up. */
const GRADES: readonly (readonly [from: number, tone: Tone])[] = [
  [80, 'profit'],
  [50, 'warn'],
  [0, 'loss'],
]

/** Counts the services that are up, and tells how good that is. */
export function healthOf(services: readonly Pick<ServiceStatus, 'status'>[]) {
  const total = services.length
  const online = services.filter(({ status }) => status).length
  const health = Math.round(percentOf(online, total))
  return { total, online, offline: total - online, health, tone: gradeOf(health, GRADES) }
}
