import { is } from 'quasar'
import { computed, type ComputedRef } from 'vue'

/**
 * Returns the rows of the newest answer. A row that hasn't changed stays the same object, so that its card isn't drawn
 * again.
 */
export function useReusedRows<Row extends { id: number }>(rows: () => readonly Row[]): ComputedRef<Row[]> {
  return computed<Row[]>((shown = []) => {
    const before = new Map(shown.map((row) => [row.id, row]))
    return rows().map((row) => {
      const held = before.get(row.id)
      return held && is.deepEqual(held, row) ? held : row
    })
  })
}
