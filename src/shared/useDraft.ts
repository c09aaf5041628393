import { tryOnScopeDispose } from '@vueuse/core'
import {
  computed,
  effectScope,
  ref,
  shallowRef,
  toValue,
  watch,
  type ComputedRef,
  type MaybeRefOrGetter,
  type Ref,
  type ShallowRef,
} from 'vue'
import { withChanges } from './changes'
import { accepted, hasUnknownOutcome } from './failures'
import type { FieldValues } from './fields'
import { hasOwner, keepWriting, keptWriting, onDraftsForgotten } from './keptDrafts'
import { isRecord } from './storedJson'

/** What somebody has written and neither sent nor saved. */
export interface Draft<Form = FieldValues> {
  form: Ref<Form>
  /** Whether anything would be lost. */
  isWritten: ComputedRef<boolean>
  /** Whether it was written before this form opened. */
  isBack: ComputedRef<boolean>
  /** Whether it has been sent without an answer, so that it may have arrived. */
  isTried: Readonly<Ref<boolean>>
  /** Puts a record that has loaded below what is written; without one, the empty form as it is by now. */
  begin: (record?: Form) => void
  clear: () => void
  /** Forgets what is written by now as soon as the request that takes it to the service has succeeded. */
  keptUntil: <Answer>(request: Promise<Answer>) => Promise<Answer>
}

/** It is one and the same wherever its form is shown. */
interface SharedDraft extends Omit<Draft, 'isBack' | 'keptUntil'> {
  /** Another screen shows it, whose empty form may be another one. */
  openWith: (empty: () => FieldValues) => void
  keptUntil: <Answer>(request: Promise<Answer>, isShown: () => boolean) => Promise<Answer>
}

/** These stand among the changed fields, and are none of any form. */
const TRIED = 'tried without an answer'
const BEFORE = 'before they were changed'

const drafts = new Map<string, SharedDraft>()
onDraftsForgotten(() => {
  const former = [...drafts.values()]
  drafts.clear()
  for (const { clear } of former) clear()
})

/** A number may be written as a text, and what is not set yet can become any of both. */
function isLike(value: unknown, sample: unknown): boolean {
  if (Array.isArray(sample)) return Array.isArray(value) && value.every((one) => isLike(one, sample[0]))
  if (isRecord(sample)) {
    return isRecord(value) && Object.keys({ ...sample, ...value }).every((name) => isLike(value[name], sample[name]))
  }
  if (typeof value === 'object' && value !== null) return false
  return typeof value === typeof sample || !['string', 'boolean'].includes(typeof sample)
}

type Texts = Partial<Record<string, string>>
const textsOf = (form: FieldValues): Texts =>
  Object.fromEntries(Object.entries(form).map(([name, value]) => [name, JSON.stringify(value)]))
/** Those of the fields that are changed. */
const ofThese = (texts: Texts, changes: FieldValues): Texts =>
  Object.fromEntries(Object.keys(changes).map((name) => [name, texts[name]]))
const formIn = (texts: Texts): FieldValues =>
  Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text && (JSON.parse(text) as unknown)]))

function createDraft(key: string, usual: () => FieldValues, like: FieldValues): SharedDraft {
  let empty = usual
  const form = ref(empty())
  /** The form as it is while nothing is written in it. */
  const below = shallowRef(textsOf(form.value))
  let record: Texts | undefined

  const written = computed(() =>
    Object.fromEntries(
      Object.entries(form.value).filter(([name, value]) => JSON.stringify(value) !== below.value[name]),
    ),
  )
  const isWritten = computed(() => Object.keys(written.value).length > 0)
  const isTried = ref(TRIED in keptWriting(key))

  function open(changes = written.value, before = below.value): void {
    // A record that is yet to load may differ from an empty form also in these.
    below.value = { ...textsOf(empty()), ...ofThese(before, changes) }
    form.value = { ...empty(), ...changes }
  }

  const sample = { ...empty(), ...like }
  const { [BEFORE]: before, ...changes } = keptWriting(key)
  open(
    Object.fromEntries(
      Object.entries(changes).filter(([name, value]) => name in sample && isLike(value, sample[name])),
    ),
    isRecord(before) ? textsOf(before) : {},
  )

  const draft: SharedDraft = {
    form,
    isWritten,
    isTried,
    openWith(present) {
      empty = present
      open()
    },
    begin(loaded) {
      if (!loaded) return open()
      const edited = withChanges(loaded, form.value, formIn(below.value))
      below.value = record = textsOf(loaded)
      form.value = edited
    },
    clear() {
      isTried.value = false
      form.value = record ? formIn(record) : empty()
      below.value = textsOf(form.value)
    },
    async keptUntil(request, isShown) {
      const sent = textsOf(form.value)
      // The page may be loaded anew before there is an answer.
      isTried.value = true
      const answer = await request.then(accepted).catch((error: unknown) => {
        isTried.value = hasUnknownOutcome(error)
        throw error
      })
      isTried.value = false
      below.value = sent
      if (record) record = sent
      // Who has come back to an empty form meanwhile sees what was sent, and would send it again.
      else if (!isShown()) open()
      return answer
    },
  }
  // It is kept longer than any screen that shows it.
  effectScope(true).run(() =>
    watch([written, isTried], () => {
      if (drafts.get(key) !== draft) return
      const before = isWritten.value && { [BEFORE]: formIn(ofThese(below.value, written.value)) }
      keepWriting(key, { ...written.value, ...before, ...(isTried.value && { [TRIED]: true }) })
    }),
  )
  return draft
}

/** The draft with this key, the same wherever it is asked for. */
function sharedDraft(key: string, empty: () => FieldValues, like: FieldValues): SharedDraft {
  const draft = drafts.get(key) ?? createDraft(key, empty, like)
  if (hasOwner()) drafts.set(key, draft)
  return draft
}

/** The draft that a key names, also when it comes to name another one. */
export function useDraftOf<Form extends object>(
  key: () => string,
  empty: () => Form,
  like?: Partial<Form>,
): Readonly<ShallowRef<Draft<Form>>>
// Which value belongs to which name is settled in the form's type: here all are alike.
export function useDraftOf(key: () => string, empty: () => FieldValues, like: FieldValues = {}) {
  let shown: Draft | undefined
  tryOnScopeDispose(() => (shown = undefined))

  function open(): Draft {
    const shared = sharedDraft(key(), empty, like)
    shared.openWith(empty)
    const wasWritten = shared.isWritten.value
    const own: Draft = {
      ...shared,
      isBack: computed(() => wasWritten && shared.isWritten.value),
      keptUntil: (request) => shared.keptUntil(request, () => shown === own),
    }
    shown = own
    return own
  }
  const opened = shallowRef(open())
  watch(key, () => (opened.value = open()), { flush: 'sync' })
  return opened
}

/**
 * A form that holds what was written in it: after a failure, after going away and back, after a reload of the page, and
 * after a session that ended in its middle, for the same person. Secrets don't belong in it, since it is stored. `like`
 * shows what a list holds that begins empty, where that is more than texts and numbers.
 *
 *     const { form, keptUntil } = useDraft('notice', emptyNotice)
 *     const { run: publish } = useAction(() => keptUntil(send(form.value)))
 */
export function useDraft<Form extends object>(
  key: MaybeRefOrGetter<string>,
  empty: () => Form,
  like?: Partial<Form>,
): Draft<Form> {
  const draft = useDraftOf(() => toValue(key), empty, like)
  return {
    form: computed({ get: () => draft.value.form.value, set: (written) => (draft.value.form.value = written) }),
    isWritten: computed(() => draft.value.isWritten.value),
    isBack: computed(() => draft.value.isBack.value),
    isTried: computed(() => draft.value.isTried.value),
    begin: (record) => draft.value.begin(record),
    clear: () => draft.value.clear(),
    keptUntil: (request) => draft.value.keptUntil(request),
  }
}
