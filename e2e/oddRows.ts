import type { Page } from '@playwright/test'
import { isRecord } from '../src/shared/storedJson'

type OddRow = (row: Record<string, unknown>) => unknown

/** What the service may put among the rows of a list. One that is none is left out, any other may say that it can't be shown. */
export const ODD_ROWS: { what: string; oddRow: OddRow; mayFail: boolean }[] = [
  { what: 'that is none', oddRow: () => null, mayFail: false },
  {
    what: 'that holds its id alone',
    oddRow: (row) => Object.fromEntries(Object.keys(row).map((key) => [key, key === 'id' ? 987_654 : null])),
    mayFail: true,
  },
]

/** A list within a list is a line of a grid, and none of records. */
function putAmongRows(value: unknown, oddRow: OddRow, isLine = false): void {
  if (isRecord(value)) for (const field of Object.values(value)) putAmongRows(field, oddRow)
  if (!Array.isArray(value)) return
  for (const entry of value) putAmongRows(entry, oddRow, true)
  const [first] = value as unknown[]
  if (!isLine && isRecord(first)) value.splice(1, 0, oddRow(first))
}

/** From now on every list of records that the service answers with has such a row. */
export async function answerWithOddRows(page: Page, oddRow: OddRow): Promise<void> {
  await page.route('**/api/v1/**', async (route) => {
    // The screen may have gone meanwhile.
    const response = await route.fetch().catch(() => null)
    if (!response?.headers()['content-type']?.includes('json')) return route.fallback().catch(() => undefined)
    const body: unknown = await response.json().catch(() => null)
    putAmongRows(body, oddRow)
    await route.fulfill({ response, json: body }).catch(() => undefined)
  })
}
