import { is } from 'quasar'
import { computed, type ComputedRef } from 'vue'

/** The rows of the newest answer, where one that has not changed stays the same object: its card is not drawn again. */
export function useSteadyRows<Row extends { id: number }>(rows: () => readonly Row[]): ComputedRef<Row[]> {
  return computed<Row[]>((shown = []) => {
    const before = new Map(shown.map((row) => [row.id, row]))
    return rows().map((row) => {
      const held = before.get(row.id)
      return held && is.deepEqual(held, row) ? held : row
    })
  })
}
