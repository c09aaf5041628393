import type { Ref } from 'vue'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { PageMeta } from '@/types/api'
import { useLoad, type LoadContext, type LoadOptions } from './useLoad'

export interface Sorting {
  by: string
  descending: boolean
}

/** Which part of a list is wanted. */
export interface Place {
  /** Counted from 1. */
  page: number
  perPage: number
  sorting?: Sorting
}

/** A page as the service hands it out. Its paging block may be short, missing or written in texts. */
export interface PageAnswer<Row> {
  data?: readonly Row[] | null
  meta?: { [Key in keyof PageMeta]?: unknown } | null
}

interface Page<Row, Answer> {
  rows: readonly Row[]
  lastPage: number
  /** Unknown before the first answer, and where the service doesn't tell. */
  total?: number
  /** The whole answer, and the place that it is for. Both are absent before the first answer. */
  answer?: Answer
  place?: Place
}

/** Reads a whole number above 0; undefined for anything else. */
const positive = (value: unknown) => Math.max(0, Math.floor(toNumber(value))) || undefined

/** Loads a list that the service hands out page by page. `place` is the page that is wanted; the answers correct it. */
export function usePagedList<Row, Answer extends PageAnswer<Row>>(
  fetchPage: (query: Place & LoadContext) => Promise<Answer>,
  { place, ...options }: LoadOptions & { place: Ref<Place> },
) {
  const noPage: Page<Row, Answer> = { rows: [], lastPage: 1 }

  async function fetchExisting(context: LoadContext): Promise<Page<Row, Answer>> {
    const chosen = place.value
    const found = await fetchAt(chosen, context)
    const isBeyond = !found.rows.length && found.place.page > found.lastPage
    // The page may have vanished since, as when its last row was deleted. The last page takes its place.
    const existing =
      isBeyond && context.isWanted() ? await fetchAt({ ...found.place, page: found.lastPage }, context) : found
    // While somebody types, another place is chosen already and asked for only later. That choice has to stay.
    if (context.isWanted() && place.value === chosen) place.value = existing.place
    return existing
  }

  async function fetchAt(asked: Place, context: LoadContext) {
    const answer = await fetchPage({ ...asked, ...context })
    const rows = recordsOf(answer.data)
    // An answer without a paging block leaves the counts as they were, and an unknown total is counted from its rows. A
    // list whose rows a store holds has none here to count.
    const before = shown.value
    const meta = answer.meta ?? { last_page: before.lastPage, total: before.total ?? answer.data?.length }

    const page = positive(meta.current_page) ?? asked.page
    const perPage = positive(meta.per_page) ?? asked.perPage
    const total = meta.total === undefined ? undefined : toNumber(meta.total)
    const lastPage = positive(meta.last_page) ?? Math.max(1, Math.ceil((total ?? 0) / perPage))
    return { answer, rows, total, lastPage, place: { ...asked, page, perPage } }
  }

  const { data: shown, ...loads } = useLoad(fetchExisting, { ...options, initial: noPage })

  /** The place that failed to load, while the rows of another one stay in view. The next try is for this place. */
  let missed: Place | undefined

  /** Loads the wanted place. If that fails while former rows stay in view, `place` is theirs again. */
  async function load(how?: { silent?: boolean }): Promise<boolean> {
    // A refresh in the background asked for no page. When it fails, the place may be one that was just chosen.
    const isAskedFor = !how?.silent || loads.loading.value
    const chosen = place.value
    if (isAskedFor) missed = undefined
    const isLoaded = await loads.load(how)
    if (isLoaded) missed = undefined
    const hasFailed = !isLoaded && !loads.loading.value && loads.failed.value !== null
    if (isAskedFor && hasFailed && shown.value.place && place.value === chosen) {
      missed = chosen
      place.value = shown.value.place
    }
    return isLoaded
  }
  return { shown, ...loads, load, missed: () => missed }
}
