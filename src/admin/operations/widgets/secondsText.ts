import { toNumber } from '@/shared/formats/formatters'

/** Writes seconds as "59s", "1m 0s" or "1h 0m". */
export function secondsText(value: unknown): string {
  const seconds = toNumber(value)
  if (seconds < 60) return `${seconds}s`
  const minutes = Math.floor(seconds / 60)
  return minutes < 60 ? `${minutes}m ${Math.floor(seconds % 60)}s` : `${Math.floor(minutes / 60)}h ${minutes % 60}m`
}
