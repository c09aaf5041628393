import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'
import type { FieldValues } from './fields'

/** By each form's key, the fields that somebody has changed in it. */
type Written = Record<string, FieldValues>

const KEY = 'orvix_drafts'
interface Kept {
  owner: string
  written: Written
}
const isKept = (value: unknown): value is Kept =>
  isRecord(value) && isRecord(value.written) && Object.values(value.written).every(isRecord)

/** The person whose drafts these are. While nobody is signed in, the text is empty, and no drafts are kept. */
let owner = ''
let written: Written = {}
/** The drafts of an administrator who acts as a user. They are read again once the administrator is back. */
let aside: Kept | undefined
const forgetters = new Set<() => void>()

/** Calls `forget` when the drafts are forgotten, for code that holds a copy. */
export const onDraftsForgotten = (forget: () => void) => void forgetters.add(forget)

/** Files can't be stored: they stay for as long as the page does. */
const withoutFiles = (_: string, value: unknown) =>
  Array.isArray(value) ? value.filter((one) => !(one instanceof File)) : value

function store(): void {
  try {
    if (aside || Object.keys(written).length) {
      sessionStorage.setItem(KEY, JSON.stringify({ owner, written, aside }, withoutFiles))
    } else sessionStorage.removeItem(KEY)
  } catch {
    // Without room in the storage the drafts last as long as the page.
  }
}

/**
 * Called by the session store with the person who works here from now on, and with the administrator who acts as that
 * person, if one does. Drafts outlast a session that ends by itself, and the time in which an administrator acts as
 * somebody else, but nobody else ever gets to see them.
 */
export function keepDraftsOf(person: string, administrator?: string): void {
  if (person === owner) return
  const stored = storedJson<(Kept & { aside?: unknown }) | null>(KEY, isKept, null, 'sessionStorage')
  const kept = [stored, stored?.aside].filter(isKept)
  const keptOf = (one?: string) => kept.find(({ owner }) => owner === one)
  forgetDrafts()
  owner = person
  written = keptOf(person)?.written ?? {}
  aside = keptOf(administrator)
  store()
}

/** Called by the session store when somebody signs out. */
export function forgetDrafts(): void {
  owner = ''
  written = {}
  aside = undefined
  store()
  for (const forget of forgetters) forget()
}

export const hasOwner = () => owner !== ''
/** The person who works here, for other data that only this person may see. */
export const ownerHere = () => owner

export const keptWriting = (key: string): FieldValues => written[key] ?? {}

export function keepWriting(key: string, fields: FieldValues): void {
  const all = Object.entries({ ...written, [key]: fields })
  written = Object.fromEntries(all.filter(([, changed]) => Object.keys(changed).length))
  store()
}
