import { isRecord } from './rows'

/** What screens compare, choose by and add up: the ids of records, totals, counts and numbers of days. */
const NUMBERS =
  /^(id|(bot|trade|user|derivative|plan|account|conversation)(Id|_id)|demate_accounts_model_id|strategies_id|total|total[A-Z_].*|.*(Count|_count|Days|_away|DaysRemaining))$/
const WRITTEN = /^-?(0|[1-9]\d*)(\.\d+)?$/

/**
 * Puts right, in place, what the service writes at one time so and at another otherwise: some numbers come as texts, and
 * among the records of a list there are entries that are none.
 */
export function readAnswer(value: unknown): void {
  if (Array.isArray(value)) {
    keepRecords(value)
    readEntries(value)
  } else if (isRecord(value)) readFields(value)
}

/** A list without any record is one of figures or texts, where a gap has its meaning. */
function keepRecords(list: unknown[]): void {
  const records = list.filter(isRecord)
  if (!records.length || records.length === list.length) return
  records.forEach((record, place) => (list[place] = record))
  list.length = records.length
}

/** A list within a list is a line of a grid: there, too, each entry keeps its place. */
function readEntries(list: unknown[]): void {
  for (const entry of list) {
    if (Array.isArray(entry)) readEntries(entry)
    else readAnswer(entry)
  }
}

function readFields(record: Record<string, unknown>): void {
  for (const key in record) {
    const field = record[key]
    if (typeof field === 'object') readAnswer(field)
    else if (typeof field === 'string' && NUMBERS.test(key) && WRITTEN.test(field)) {
      const number = Number(field)
      if (Number.isSafeInteger(Math.trunc(number))) record[key] = number
    }
  }
}
