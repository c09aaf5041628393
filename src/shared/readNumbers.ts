import { isRecord } from './storedJson'

/** What screens compare and add up: the ids of records, totals, counts and numbers of days. */
const NUMBERS =
  /^(id|(bot|trade|user|derivative|plan|account|conversation)(Id|_id)|total|total[A-Z_].*|.*(Count|_count|Days|_away|DaysRemaining))$/
const WRITTEN = /^-?(0|[1-9]\d*)(\.\d+)?$/

/** The service writes some numbers as texts, each time others. Makes numbers of them, in place. */
export function readNumbers(value: unknown): void {
  if (Array.isArray(value)) {
    for (const entry of value) readNumbers(entry)
    return
  }
  if (!isRecord(value)) return
  for (const key in value) {
    const field = value[key]
    if (typeof field === 'object') readNumbers(field)
    else if (typeof field === 'string' && NUMBERS.test(key) && WRITTEN.test(field)) {
      const number = Number(field)
      if (Number.isSafeInteger(Math.trunc(number))) value[key] = number
    }
  }
}
