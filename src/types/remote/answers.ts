import type { PageMeta } from '../api'

/** An answer whose result stands in `data`. */
export interface Data<Result> {
  data?: Result | null
}

/** A page of rows. */
export interface Paged<Row, Stats = unknown> extends Data<Row[]> {
  meta?: PageMeta<Stats>
}
