import type { PageMeta } from '../api'

/** An answer whose result stands in `data`. */
export interface Data<Result> {
  data?: Result | null
}

/** A page of rows that tells nothing of the whole but how many pages there are. */
export interface LastPaged<Row> extends Data<Row[]> {
  last_page?: number
}

/** Which page is wanted. */
export interface PageQuery {
  page: number
  per_page: number
}

/** A page of rows. */
export interface Paged<Row, Stats = unknown> extends Data<Row[]> {
  meta?: PageMeta<Stats>
}
