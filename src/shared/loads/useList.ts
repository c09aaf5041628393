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
  /**
   * Whether the rows in the store still belong to the list's filters when it opens. If not, they count as former ones
   * until the first answer.
   */
  keepsRows?: boolean
  perPage?: number
  sorting?: Sorting
  /**
   * The page sizes and orders that the address may name. With this option the address keeps page, size and order too.
   */
  addressed?: AddressedPlace
  /** Whether the old rows stay or leave until those of another page or of other filters are there. */
  whileLoading?: 'keep' | 'empty'
}

/** What a list shows and can be told to show. `ListScreen` draws it. */
export interface List<Row extends object = object, Values = object, Answer = unknown> {
  readonly rows: readonly Row[]
  /** The whole last answer, for what comes beside the rows. */
  readonly answer: Answer | undefined
  readonly loading: boolean
  /** Whether the rows still belong to other filters, another page or another order: nothing may be done with them. */
  readonly isFormer: boolean
  readonly failed: string | null

  readonly page: number
  readonly perPage: number
  readonly lastPage: number
  /** The number of all rows; undefined until the first answer. */
  readonly total: number | undefined
  readonly sorting: Sorting | undefined

  readonly fields: readonly FilterField[]
  readonly filters: Partial<Values>

  /** Loads the same rows anew. A silent load shows no busy mark, and a failed one keeps the rows. */
  load(options?: { silent?: boolean }): Promise<boolean>
  /** What "Try again" does: loads the page that has just failed to load, or else the same rows. */
  retry(): Promise<boolean>
  /** Shows another page, size or order. A new size or order begins at the first page. */
  show(change: Partial<Place>): Promise<boolean>
  /** Changes the given filters. null takes a filter off. */
  filter(change: { [Name in keyof Values]?: Values[Name] | null }): void
  clear(): void
  /** Puts a record in the place of the shown one with its id. */
  replace(row: Row): void
}

/** Kinds of fields that are filled in bit by bit. A date is one: on the way to the 15th, it passes through the 1st. */
const TYPED = new Set(['text', 'search', 'number', 'date'])
/** In milliseconds. */
const TYPING_PAUSE = 300

const pauseAfter = (field: FilterField, value: unknown) =>
  TYPED.has(kindOf(field)) && !isUnset(value) ? (field.wait ?? TYPING_PAUSE) : 0

const PLACE = ['page', 'perPage', 'sorting'] as const

const isSame = (one: unknown, other: unknown) => Object.is(one, other) || (isUnset(one) && isUnset(other))

/** Filters and place, as they were when somebody left the list for another page. */
const isLeft = (value: unknown): value is { values: FieldValues; place: Place } =>
  isRecord(value) && isRecord(value.values) && isRecord(value.place) && typeof value.place.page === 'number'

const withoutIdle = (values: FieldValues): FieldValues =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => !isIdleFilter(value)))

const initialValues = (fields: readonly FilterField[]): FieldValues =>
  Object.fromEntries(fields.map(({ name, initial }) => [name, initial]))

/**
 * What every list screen does: filters, order and pages. Somebody who comes back to the list finds it as it was left.
 * `fetchPage` only has to ask for what it is given.
 */
export function useList<Row extends object, Values extends object, Answer extends PageAnswer<Row>>(
  fetchPage: (query: ListQuery<Values>) => Promise<Answer & PageAnswer<Row>>,
  options?: ListOptions<Row, Values>,
): List<Row, Values, Answer>
// The signature above ties each filter's name to its type. In here all values are alike.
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
    // A filter that was taken off is absent from the kept values, though the address may still name it.
    const unset = Object.fromEntries(fields().map(({ name }) => [name, undefined]))
    values.value = { ...values.value, ...unset, ...entry.found.values }
    place.value = entry.found.place
  }
  /** The filters of the last load that wasn't silent. What has been chosen since waits for the next such load. */
  let applied: FieldValues = {}
  /** How often filters have been chosen. */
  let choices = 0
  /** The value of `choices` at the last load that wasn't silent. */
  let appliedChoices = 0
  /** The value of `choices` at the load that brought the rows. */
  let shownChoices = 0

  const { shown, loading, failed, load, missed } = usePagedList<object, PageAnswer<object>>(
    async (query) => {
      if (!query.silent) {
        applied = withoutIdle(values.value)
        appliedChoices = choices
      }
      const own = appliedChoices
      const answer = await fetchPage({ ...query, filters: applied })
      if (query.isWanted()) shownChoices = own
      return answer
    },
    {
      report: 'notice',
      // Old rows, or those of the page before, are better than none. Those of other filters would be wrong.
      onFailure: () => (appliedChoices === shownChoices ? 'keep' : 'empty'),
      ...options,
      place,
    },
  )

  /** Whether something else has been chosen than what the last answer was asked for. */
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
    return startsOver ? move({ page: 1, ...change }) : move(change)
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

  /**
   * Loads the chosen place. If that fails, the place may be the former one again, which address and history then have
   * to name.
   */
  async function loadPage(): Promise<boolean> {
    const wanted = place.value
    const isLoaded = await load()
    if (!isLoaded && place.value !== wanted) go(place.value)
    return isLoaded
  }

  function filter(change: FieldValues): void {
    const before = values.value
    const changed = fields().filter(({ name }) => name in change && !isSame(change[name], before[name]))
    const replaced = changed.flatMap(({ name, replaces = [] }) => (isUnset(change[name]) ? [] : replaces))
    // A switch restricts the list only while it is on.
    const off = changed.filter((field) => kindOf(field) === 'switch' && change[field.name] === false)
    const emptied = [...replaced, ...off.map(({ name }) => name)]
    values.value = { ...values.value, ...change, ...Object.fromEntries(emptied.map((name) => [name, null])) }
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
    // Rows that a store holds stay there when a failure empties the list, so they are hidden.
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
    load: ({ silent = false }: { silent?: boolean } = {}) => (silent ? load({ silent }) : move({})),
    retry() {
      const missedPlace = choices === appliedChoices ? missed() : undefined
      return move(missedPlace ?? {})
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
