import { MAINTENANCE_WINDOW } from '@/app/config'
import { startOfDay } from '@/shared/formats/times'

const { warningStartHour, warningStartMinute, warningEndHour, warningEndMinute } = MAINTENANCE_WINDOW

/** Returns the minutes since midnight on the market's clock, wherever the device is. */
export function indianMinutes(now: Date): number {
  return Math.floor((now.getTime() - startOfDay(now)) / 60_000)
}

/** Tells whether the market's clock stands in the daily maintenance window. */
export function isMaintenance(now: Date): boolean {
  const minutes = indianMinutes(now)
  return minutes >= warningStartHour * 60 + warningStartMinute && minutes < warningEndHour * 60 + warningEndMinute
}

export function clockText(hour: number, minute: number): string {
  const shown = hour > 12 ? hour - 12 : hour || 12
  return `${shown}:${String(minute).padStart(2, '0')} ${hour >= 12 ? 'PM' : 'AM'}`
}

export const windowStart = clockText(warningStartHour, warningStartMinute)
export const windowEnd = clockText(warningEndHour, warningEndMinute)
