import { exportFile } from 'quasar'

type Cell = string | number | null | undefined

/** A number in plain decimals, however small. */
const numberText = (value: number) =>
  (value + 0).toLocaleString('en-US', { useGrouping: false, maximumSignificantDigits: 21 })

/**
 * A spreadsheet runs a text that begins like a formula; an apostrophe keeps it a text. Negative figures stay figures.
 */
function cellText(cell: Cell): string {
  const text = typeof cell === 'number' ? numberText(cell) : (cell ?? '')
  const formula = typeof cell === 'string' && /^[=+\-@\t\r\n]/.test(text) && !/^[+-]?[\d,]*\.?\d+%?$/.test(text)
  const safe = formula ? `'${text}` : text
  return /[",\r\n]/.test(safe) ? `"${safe.replaceAll('"', '""')}"` : safe
}

export const csvText = (rows: Cell[][], lineEnd = '\r\n') =>
  rows.map((row) => row.map(cellText).join(',')).join(lineEnd)

/** Saves rows as a CSV file, the header first. The byte-order mark makes spreadsheets read "₹" right. */
export function downloadCsv(
  fileName: string,
  rows: Cell[][],
  { lineEnd, byteOrderMark = '\uFEFF' }: { lineEnd?: string; byteOrderMark?: string } = {},
): boolean {
  return exportFile(fileName, csvText(rows, lineEnd), { mimeType: 'text/csv', byteOrderMark }) === true
}
