import { tryOnScopeDispose } from '@vueuse/core'
import { watch, type Ref } from 'vue'
import { useRoute, useRouter, type LocationQuery } from 'vue-router'
import { isIdleFilter, kindOf, type FieldValues, type FilterField } from '@/shared/forms/fields'
import type { Place } from './usePagedList'

const keyOf = ({ addressKey, name }: FilterField) => addressKey ?? name

/** Reads a field's value from the address. A text that can't be one of its values leaves the field unset. */
function valueOf(field: FilterField, query: LocationQuery): unknown {
  const text = query[keyOf(field)]
  if (typeof text !== 'string' || !text) return undefined
  const kind = kindOf(field)
  if (kind === 'switch') return text === '1' || text === field.addressOn || undefined
  const known = field.options?.find(({ value }) => String(value) === text)
  if (known) return known.value
  const number = Number(text)
  if (kind === 'number') return number > 0 ? number : undefined
  if (kind !== 'select') return text
  // A choice that is found by typing is an id, and its options have not loaded yet.
  if (field.search) return number > 0 ? number : undefined
  // Among ids, an unknown one may be of a deleted record. Among texts, an unknown one is no choice.
  const [first] = field.options ?? []
  if (first && typeof first.value !== 'number') return undefined
  // The options may still be loading: then nobody knows yet whether they are texts.
  if (Number.isNaN(number)) return text
  return number > 0 ? number : undefined
}

function textOf(field: FilterField, value: unknown): string | undefined {
  if (isIdleFilter(value)) return undefined
  return kindOf(field) === 'switch' ? '1' : String(value)
}

/**
 * The page sizes and orders that an address can name. The list then owns the address's query and drops all other names.
 */
export interface AddressedPlace {
  sizes: readonly number[]
  orders: readonly string[]
}

function placeIn(query: LocationQuery, usual: Place, { sizes, orders }: AddressedPlace): Place {
  const page = Math.floor(Number(query.page))
  const order = orders.find((key) => key === query.sortBy) ?? usual.sorting?.by
  return {
    page: page >= 1 ? page : usual.page,
    perPage: sizes.find((size) => String(size) === query.perPage) ?? usual.perPage,
    sorting: order ? { by: order, descending: query.sortOrder !== 'asc' } : undefined,
  }
}

/** The texts of a place in the address. Usual values are left out. */
function placeTexts({ page, perPage, sorting }: Place, usual: Place): Record<string, string | undefined> {
  return {
    page: page > 1 ? String(page) : undefined,
    perPage: perPage === usual.perPage ? undefined : String(perPage),
    sortBy: sorting?.by === usual.sorting?.by ? undefined : sorting?.by,
    sortOrder: sorting && !sorting.descending ? 'asc' : undefined,
  }
}

/**
 * Reads a list's filters from the address and writes them there, as each field's `address` tells. An address that names
 * any filter replaces them all. `onFollowed` gets the place to show when the address changes while the list is there.
 */
export function useListAddress(
  fields: () => readonly FilterField[],
  { values, place, addressed }: { values: Ref<FieldValues>; place: Ref<Place>; addressed?: AddressedPlace },
  onFollowed: (place: Partial<Place>) => void,
): { write: () => unknown } {
  const inAddress = () => fields().filter(({ address }) => address)
  if (!inAddress().length && !addressed) return { write: () => undefined }

  const route = useRoute()
  const router = useRouter()
  const ownPath = route.path
  /** How many changes of the address by this list are under way. They are not followed. */
  let writing = 0
  /** Whether another screen is on its way: writing the address now would lead back here. */
  let isLeaving = false
  tryOnScopeDispose(router.beforeEach((to) => void (isLeaving = to.path !== ownPath)))
  tryOnScopeDispose(router.afterEach(() => void (isLeaving = false)))

  /** Sets these filters to what the address says. Those that it does not name are emptied. */
  function take(from: readonly FilterField[]): void {
    const read = from.map((field) => [field.name, valueOf(field, route.query)])
    values.value = { ...values.value, ...Object.fromEntries(read) }
  }
  if (inAddress().some((field) => keyOf(field) in route.query)) take(inAddress())
  const usual = place.value
  if (addressed) {
    place.value = placeIn(route.query, usual, addressed)
    // An answer may correct the page, as when the last one has gone.
    watch(
      () => place.value.page,
      () => void write(),
      { immediate: true },
    )
  }

  /** Replaces the present address, so that "back" leaves the list. */
  async function write(): Promise<void> {
    const written = inAddress().filter(({ address }) => address === 'written')
    if (isLeaving || route.path !== ownPath) return
    const filters = written.map((field) => [keyOf(field), textOf(field, values.value[field.name])])
    const others = Object.keys(addressed ? route.query : {}).map((key) => [key, undefined])
    const own = {
      ...Object.fromEntries([...others, ...filters]),
      ...(addressed && placeTexts(place.value, usual)),
    }
    if (Object.entries(own).every(([key, text]) => text === route.query[key])) return
    writing += 1
    await router.replace({ query: { ...route.query, ...own } })
    writing -= 1
  }

  watch(
    () => route.query,
    (query, before) => {
      if (writing || route.path !== ownPath) return
      if (addressed) {
        take(inAddress())
        onFollowed(placeIn(query, usual, addressed))
        return
      }
      const changed = inAddress().filter(
        (field) => field.address !== 'read' && query[keyOf(field)] !== before[keyOf(field)],
      )
      if (!changed.length) return
      take(changed)
      onFollowed({ page: 1 })
    },
    { flush: 'sync' },
  )

  return { write }
}
