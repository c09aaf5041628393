import { tryOnScopeDispose } from '@vueuse/core'
import { watch, type Ref } from 'vue'
import { useRoute, useRouter, type LocationQuery } from 'vue-router'
import { isUnset, kindOf, type FieldValues, type FilterField } from './fields'

const keyOf = ({ addressKey, name }: FilterField) => addressKey ?? name

/** What can't be one of the field's values leaves it unset. */
function valueOf(field: FilterField, query: LocationQuery): unknown {
  const text = query[keyOf(field)]
  if (typeof text !== 'string' || !text) return undefined
  const kind = kindOf(field)
  if (kind === 'switch') return text === '1' || undefined
  const known = field.options?.find(({ value }) => String(value) === text)
  if (known) return known.value
  const number = Number(text)
  if (kind === 'number') return number > 0 ? number : undefined
  if (kind !== 'select') return text
  // Ids may be of what has gone, and choices may still be on their way.
  const [first] = field.options ?? []
  if (first && typeof first.value !== 'number') return undefined
  return Number.isNaN(number) ? text : number > 0 ? number : undefined
}

function textOf(field: FilterField, value: unknown): string | undefined {
  if (isUnset(value)) return undefined
  return kindOf(field) === 'switch' ? '1' : String(value)
}

/**
 * The part that a list's filters have in the address, as each field tells. An address that names any of them replaces
 * them all; `onFollowed` is called when one has changed while the list is shown.
 */
export function useListAddress(
  fields: () => readonly FilterField[],
  values: Ref<FieldValues>,
  onFollowed: () => void,
): { write: () => unknown } {
  const inAddress = () => fields().filter(({ address }) => address)
  if (!inAddress().length) return { write: () => undefined }

  const route = useRoute()
  const router = useRouter()
  const ownPath = route.path
  let writing = 0
  /** On the way to another screen, writing would turn back. */
  let isLeaving = false
  tryOnScopeDispose(router.beforeEach((to) => void (isLeaving = to.path !== ownPath)))
  tryOnScopeDispose(router.afterEach(() => void (isLeaving = false)))

  function take(from: readonly FilterField[]): void {
    const told = from.map((field) => [field.name, valueOf(field, route.query)])
    values.value = { ...values.value, ...Object.fromEntries(told) }
  }
  if (inAddress().some((field) => keyOf(field) in route.query)) take(inAddress())

  /** Takes the place of the present address, so that "back" leaves the list. */
  async function write(): Promise<void> {
    const written = inAddress().filter(({ address }) => address === 'written')
    if (!written.length || isLeaving || route.path !== ownPath) return
    const own = written.map((field) => [keyOf(field), textOf(field, values.value[field.name])])
    writing += 1
    await router.replace({ query: { ...route.query, ...Object.fromEntries(own) } })
    writing -= 1
  }

  watch(
    () => route.query,
    (query, before) => {
      if (writing || route.path !== ownPath) return
      const changed = inAddress().filter(
        (field) => field.address !== 'read' && query[keyOf(field)] !== before[keyOf(field)],
      )
      if (!changed.length) return
      take(changed)
      onFollowed()
    },
    { flush: 'sync' },
  )

  return { write }
}
