import type { FieldValues } from './fields'
import { isRecord, storedJson } from './storedJson'

/** By a form's key, the fields that somebody has changed in it. */
type Written = Record<string, FieldValues>

const KEY = 'orvix_drafts'
interface Kept {
  owner: string
  written: Written
}
const isKept = (value: unknown): value is Kept =>
  isRecord(value) && isRecord(value.written) && Object.values(value.written).every(isRecord)

/** Whose drafts these are. While nobody is known, none are kept. */
let owner = ''
let written: Written = {}
const forgetters = new Set<() => void>()

/** For what a page holds of them. */
export const onDraftsForgotten = (forget: () => void) => void forgetters.add(forget)

/** Files can't be stored: they stay for as long as the page does. */
const withoutFiles = (_: string, value: unknown) =>
  Array.isArray(value) ? value.filter((one) => !(one instanceof File)) : value

function store(): void {
  try {
    if (Object.keys(written).length) sessionStorage.setItem(KEY, JSON.stringify({ owner, written }, withoutFiles))
    else sessionStorage.removeItem(KEY)
  } catch {
    // With a full storage, or none, they live as long as the page.
  }
}

/** Told by the session store. Drafts outlast a session that ends by itself, but nobody else ever gets to see them. */
export function keepDraftsOf(person: string): void {
  if (person === owner) return
  const kept = storedJson<Kept | null>(KEY, isKept, null, 'sessionStorage')
  forgetDrafts()
  owner = person
  if (kept?.owner !== person) return
  written = kept.written
  store()
}

/** Told by the session store when somebody signs out. */
export function forgetDrafts(): void {
  owner = ''
  written = {}
  store()
  for (const forget of forgetters) forget()
}

export const hasOwner = () => owner !== ''
/** Who works here, for what else is one person's alone. */
export const ownerHere = () => owner

export const keptWriting = (key: string): FieldValues => written[key] ?? {}

export function keepWriting(key: string, fields: FieldValues): void {
  const all = Object.entries({ ...written, [key]: fields })
  written = Object.fromEntries(all.filter(([, changed]) => Object.keys(changed).length))
  store()
}
