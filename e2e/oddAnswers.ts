import type { Page } from '@playwright/test'
import { isRecord } from '../src/shared/answers/rows'

/** Puts an odd entry into every list of records. A list within a list is a line of a grid, and stays as it is. */
function putAmongRows(value: unknown, oddRow: (row: Record<string, unknown>) => unknown, isLine = false): void {
  if (isRecord(value)) for (const field of Object.values(value)) putAmongRows(field, oddRow)
  if (!Array.isArray(value)) return
  for (const entry of value) putAmongRows(entry, oddRow, true)
  const [first] = value as unknown[]
  if (!isLine && isRecord(first)) value.splice(1, 0, oddRow(first))
}

/** Makes a map of each list, as the service does by mistake with lists that it has filtered. */
function withKeys(value: unknown): unknown {
  if (Array.isArray(value)) return Object.fromEntries(value.map((entry, place) => [place + 1, withKeys(entry)]))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withKeys(field)]))
}

const idAlone = (row: Record<string, unknown>) =>
  Object.fromEntries(Object.keys(row).map((key) => [key, key === 'id' ? 987_654 : null]))

interface OddAnswers {
  what: string
  /** Changes the body in place or returns another one. */
  change: (body: unknown) => unknown
  /**
   * Whether a screen may say that a row can't be shown or a list could not be loaded, because the answer lacks what
   * can't be left out.
   */
  mayTell: boolean
}

/** Faults that the service's lists may have. Each screen has to survive all of them. */
export const ODD_ANSWERS: OddAnswers[] = [
  { what: 'a row that is null', change: (body) => putAmongRows(body, () => null), mayTell: false },
  { what: 'a row that holds nothing but its id', change: (body) => putAmongRows(body, idAlone), mayTell: true },
  { what: 'lists that arrive as maps', change: withKeys, mayTell: true },
]

/** From now on all answers of the service have this fault. */
export async function answerOddly(page: Page, change: OddAnswers['change']): Promise<void> {
  await page.route('**/api/v1/**', async (route) => {
    // The page may have closed meanwhile.
    const response = await route.fetch().catch(() => null)
    if (!response?.headers()['content-type']?.includes('json')) return route.fallback().catch(() => undefined)
    const body: unknown = await response.json().catch(() => null)
    await route.fulfill({ response, json: change(body) ?? body }).catch(() => undefined)
  })
}
