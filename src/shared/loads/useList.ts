import { useTimeoutFn } from '@vueuse/core'
import { computed, reactive, ref, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { isIdleFilter, isUnset, kindOf, type FieldValues, type FilterField } from '@/shared/forms/fields'
import { historyEntry } from '@/shared/page/historyEntry'
import { useListAddress, type AddressedPlace } from './useListAddress'
import type { LoadContext, LoadOptions } from './useLoad'
import { usePagedList, type PageAnswer, type Place, type Sorting } from './usePagedList'

/** What a list asks the service for. Filters that nobody has set are absent. */
export interface ListQuery<Values> extends Place, LoadContext {
  filters: Partial<Values>
}

export interface ListOptions<Row, Values> extends LoadOptions {
  fields?: MaybeRefOrGetter<readonly FilterField<Values>[]>
  /** Filters that a store holds, so that they outlast the visit. */
  values?: Ref<Partial<Values>>
  /** Rows that a store holds and may change by itself: `fetchPage` then only has to bring them up to date. */
  rows?: Readonly<Ref<readonly Row[]>>
  /** Such rows are still those of the filters, which outlast the visit too. Otherwise they are former ones at first. */
  keepsRows?: boolean
  perPage?: number
  sorting?: Sorting
  /** Keeps page, size and order in the address too, as far as they are among these. */
  addressed?: AddressedPlace
  /** Before rows of another page or of other filters are there, the old ones stay or leave. */
  whileLoading?: 'keep' | 'empty'
}

/** What a list shows and can be told to show. `ListScreen` draws it. */
export interface List<Row extends object = object, Values = object, Answer = unknown> {
  readonly rows: readonly Row[]
  /** The whole last answer, for what comes beside the rows. */
  readonly answer: Answer | undefined
  readonly loading: boolean
  /** The rows are still those of other filters, of another page or order: nothing may be done with them. */
  readonly isFormer: boolean
  readonly failed: string | null

  readonly page: number
  readonly perPage: number
  readonly lastPage: number
  /** Unknown until the first answer. */
  readonly total: number | undefined
  readonly sorting: Sorting | undefined

  readonly fields: readonly FilterField[]
  readonly filters: Partial<Values>

  /**
   * The same rows anew, or the page that has just failed to load. A silent load is always for the rows that are shown: it
   * shows no busy mark, and a failed one keeps them.
   */
  load(options?: { silent?: boolean }): Promise<boolean>
  /** Another page, size or order. The last two begin at the first page. */
  show(change: Partial<Place>): Promise<boolean>
  /** null takes a filter off. */
  filter(change: { [Name in keyof Values]?: Values[Name] | null }): void
  clear(): void
  /** Puts a record in the place of the shown one with its id. */
  replace(row: Row): void
}

/** What is entered bit by bit: a year, too, passes through others on its way. */
const TYPED = new Set(['text', 'search', 'number', 'date'])
const TYPING_PAUSE = 300

const pauseAfter = (field: FilterField, value: unknown) =>
  TYPED.has(kindOf(field)) && !isUnset(value) ? (field.wait ?? TYPING_PAUSE) : 0

const PLACE = ['page', 'perPage', 'sorting'] as const

const isSame = (one: unknown, other: unknown) => Object.is(one, other) || (isUnset(one) && isUnset(other))

/** Filters and place, as they were when somebody left the list for another page. */
const isLeft = (value: unknown): value is { values: FieldValues; place: Place } =>
  isRecord(value) && isRecord(value.values) && isRecord(value.place) && typeof value.place.page === 'number'

const setIn = (values: FieldValues): FieldValues =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => !isIdleFilter(value)))

const initialValues = (fields: readonly FilterField[]): FieldValues =>
  Object.fromEntries(fields.map(({ name, initial }) => [name, initial]))

/**
 * A list as its data tell it: filters, order and pages. Who comes back to it finds them as they were left. `fetchPage`
 * only has to ask for what it is given.
 */
export function useList<Row extends object, Values extends object, Answer extends PageAnswer<Row>>(
  fetchPage: (query: ListQuery<Values>) => Promise<Answer & PageAnswer<Row>>,
  options?: ListOptions<Row, Values>,
): List<Row, Values, Answer>
// Which value belongs to which name is settled in the fields' type: here all are alike.
export function useList(
  fetchPage: (query: ListQuery<FieldValues>) => Promise<PageAnswer<object>>,
  {
    fields: given = [],
    perPage = 15,
    sorting,
    addressed,
    whileLoading,
    values: heldValues,
    rows: heldRows,
    keepsRows = !heldRows,
    ...options
  }: ListOptions<object, FieldValues> = {},
): List {
  const fields = () => toValue(given)
  const values = heldValues ?? ref(initialValues(fields()))
  const place = ref<Place>({ page: 1, perPage, sorting })
  const address = useListAddress(fields, { values, place, addressed }, (wanted) => {
    choices += 1
    isChanged.value = true
    void move(wanted)
  })
  const entry = historyEntry('list')
  if (isLeft(entry.found)) {
    // What was taken off is absent there, though the address may still name it.
    const unset = Object.fromEntries(fields().map(({ name }) => [name, undefined]))
    values.value = { ...values.value, ...unset, ...entry.found.values }
    place.value = entry.found.place
  }
  /** As of the last load in sight: what has been chosen since waits for the next one. */
  let applied: FieldValues = {}
  /** How often filters have been chosen: by now, by that load, and by the one that brought the rows. */
  let choices = 0
  let appliedChoices = 0
  let shownChoices = 0

  const { shown, loading, failed, load, missed } = usePagedList<object, PageAnswer<object>>(
    async (query) => {
      if (!query.silent) {
        applied = setIn(values.value)
        appliedChoices = choices
      }
      const own = appliedChoices
      const answer = await fetchPage({ ...query, filters: applied })
      if (query.isWanted()) shownChoices = own
      return answer
    },
    {
      report: 'notice',
      // Old rows, or those of the page before, are better than none; those of other filters would be wrong.
      onFailure: () => (appliedChoices === shownChoices ? 'keep' : 'empty'),
      ...options,
      place,
    },
  )

  /** Something else has been chosen than what the last answer was asked for. */
  const isChanged = ref(!keepsRows)
  watch(
    loading,
    (isLoading) => {
      if (!isLoading) isChanged.value = typing.isPending.value
    },
    { flush: 'sync' },
  )

  let pause = 0
  const typing = useTimeoutFn(
    () => show({}),
    () => pause,
    { immediate: false },
  )

  function show(change: Partial<Place>): Promise<boolean> {
    const startsOver = 'perPage' in change || 'sorting' in change
    return move({ ...(startsOver && { page: 1 }), ...change })
  }

  function move(change: Partial<Place>): Promise<boolean> {
    typing.stop()
    const wanted = { ...place.value, ...change }
    if (PLACE.some((key) => wanted[key] !== place.value[key])) isChanged.value = true
    go(wanted)
    return loadPage()
  }

  function go(to: Place): void {
    place.value = to
    entry.leave({ values: values.value, place: to })
    void address.write()
  }

  /** After a failure the place may be the one before again. */
  async function loadPage(): Promise<boolean> {
    const wanted = place.value
    const isLoaded = await load()
    if (!isLoaded && place.value !== wanted) go(place.value)
    return isLoaded
  }

  function filter(change: FieldValues): void {
    const before = values.value
    const changed = fields().filter(({ name }) => name in change && !isSame(change[name], before[name]))
    // A switch restricts the list only while it is on.
    const off = changed.filter((field) => kindOf(field) === 'switch' && change[field.name] === false)
    values.value = { ...values.value, ...change, ...Object.fromEntries(off.map(({ name }) => [name, null])) }
    if (changed.length) choices += 1
    const effective = changed.filter(({ onDemand }) => !onDemand)
    if (!effective.length) return
    isChanged.value = true
    if (!effective.every(({ keepsPage }) => keepsPage)) place.value = { ...place.value, page: 1 }
    pause = Math.max(...effective.map((field) => pauseAfter(field, change[field.name])))
    if (pause) typing.start()
    else void show({})
  }

  function clear(): void {
    values.value = { ...values.value, ...initialValues(fields()) }
    choices += 1
    isChanged.value = true
    void show({ page: 1 })
  }

  const rows = computed(() => {
    // Those that are held elsewhere stay there when the list is emptied.
    if (heldRows) return failed.value && !shown.value.answer ? [] : heldRows.value
    return whileLoading === 'empty' && loading.value ? [] : shown.value.rows
  })

  return reactive({
    rows,
    answer: computed(() => shown.value.answer),
    loading: computed(() => loading.value || !(shown.value.answer ?? failed.value)),
    isFormer: computed(() => isChanged.value && (loading.value || typing.isPending.value)),
    failed,
    page: computed(() => place.value.page),
    perPage: computed(() => place.value.perPage),
    sorting: computed(() => place.value.sorting),
    lastPage: computed(() => shown.value.lastPage),
    total: computed(() => shown.value.total),
    fields: computed(fields),
    filters: values,
    load({ silent = false }: { silent?: boolean } = {}) {
      if (silent) return load({ silent })
      const isSameChoice = choices === appliedChoices
      return move((isSameChoice && missed()) || {})
    },
    show,
    filter,
    clear,
    replace(row: object) {
      const rows = shown.value.rows.map((held) => (idOf(held) === idOf(row) ? row : held))
      shown.value = { ...shown.value, rows }
    },
  })
}

const idOf = (row: object) => (isRecord(row) ? row.id : undefined)
