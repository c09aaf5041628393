import { MAINTENANCE_WINDOW } from '@/app/config'

const INDIAN_OFFSET = 5.5 * 3_600_000

const { warningStartHour, warningStartMinute, warningEndHour, warningEndMinute } = MAINTENANCE_WINDOW

/** The market clock's minutes since midnight, wherever the device is. */
export function indianMinutes(now: Date): number {
  const market = new Date(now.getTime() + INDIAN_OFFSET)
  return market.getUTCHours() * 60 + market.getUTCMinutes()
}

/** Whether the market clock stands in the daily window. */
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
