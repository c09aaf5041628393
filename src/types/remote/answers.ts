import type { PageMeta } from '../api'

/** An answer with its result in `data`. */
export interface Data<Result> {
  data?: Result | null
}

/** A page of rows that comes with the number of pages, but not of rows. */
export interface LastPaged<Row> extends Data<Row[]> {
  last_page?: number
}

export interface PageQuery {
  page: number
  per_page: number
}

/** A page of rows, with its place in the whole list in `meta`. */
export interface Paged<Row, Stats = unknown> extends Data<Row[]> {
  meta?: PageMeta<Stats>
}
