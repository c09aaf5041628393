import { isRecord } from './rows'

/** Names of members that screens compare or add up: ids of records, totals, counts and numbers of days. */
const NUMBERS =
  /^(id|(bot|trade|user|derivative|plan|account|conversation)(Id|_id)|demate_accounts_model_id|strategies_id|total|total[A-Z_].*|.*(Count|_count|Days|_away|DaysRemaining))$/
/** A text that is a plain number. A text with leading zeros is a code and stays a text. */
const WRITTEN = /^-?(0|[1-9]\d*)(\.\d+)?$/

/**
 * Puts an answer right, in place: the service sends some numbers now as numbers and now as texts, and lists of records
 * with entries that are no records.
 */
export function readAnswer(value: unknown): void {
  if (Array.isArray(value)) {
    keepRecords(value)
    readEntries(value)
  } else if (isRecord(value)) readFields(value)
}

/** Drops the entries of a list that are no records. In a list of figures or texts a gap has its meaning: it stays. */
function keepRecords(list: unknown[]): void {
  const records = list.filter(isRecord)
  if (!records.length || records.length === list.length) return
  records.forEach((record, place) => (list[place] = record))
  list.length = records.length
}

/** Reads the entries of a list. A list within it is a line of a grid, where each entry keeps its place. */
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
