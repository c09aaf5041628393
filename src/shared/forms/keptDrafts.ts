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
interface Stored extends Kept {
  /** Missing in what an earlier release has stored. */
  author?: string
  aside?: unknown
}
const isKept = (value: unknown): value is Kept =>
  isRecord(value) && isRecord(value.written) && Object.values(value.written).every(isRecord)

/** The person whose drafts these are. While nobody is signed in, the text is empty, and no drafts are kept. */
let owner = ''
let written: Written = {}
/** Who writes here: that person, or the administrator who acts as them. */
let author = ''
/** What the same author has written as somebody else: as the administrator, or as other users. */
let aside: Kept[] = []
const forgetters = new Set<() => void>()

/** Calls `forget` when the drafts are forgotten, for code that holds a copy. */
export const onDraftsForgotten = (forget: () => void) => void forgetters.add(forget)

/** Files can't be stored: they stay for as long as the page does. */
const withoutFiles = (_: string, value: unknown) =>
  Array.isArray(value) ? value.filter((one) => !(one instanceof File)) : value

function store(): void {
  try {
    if (aside.length || Object.keys(written).length) {
      const stored: Stored = { owner, written, author, aside }
      sessionStorage.setItem(KEY, JSON.stringify(stored, withoutFiles))
    } else sessionStorage.removeItem(KEY)
  } catch {
    // Without room in the storage the drafts last as long as the page.
  }
}

/**
 * Called by the session store with the person who works here from now on, and with the administrator who acts as that
 * person, if one does. Drafts outlast a session that ends by itself. An administrator finds them again as whomever they
 * were written, but nobody else ever gets to see them.
 */
export function keepDraftsOf(person: string, writer = person): void {
  if (person === owner && writer === author) return
  const stored = storedJson<Stored | null>(KEY, isKept, null, 'sessionStorage')
  const isSameAuthor = (stored?.author ?? stored?.owner) === writer
  const kept = isSameAuthor ? [stored, stored?.aside].flat().filter(isKept) : []
  forgetDrafts()
  owner = person
  author = writer
  written = kept.find((one) => one.owner === person)?.written ?? {}
  aside = kept
    .filter((one) => one.owner !== person && Object.keys(one.written).length)
    .map(({ owner, written }) => ({ owner, written }))
  store()
}

/** Called by the session store when somebody signs out. */
export function forgetDrafts(): void {
  owner = ''
  written = {}
  author = ''
  aside = []
  store()
  for (const forget of forgetters) forget()
}

export const hasOwner = () => owner !== ''
/** The person who works here, for other data that only this person may see. */
export const ownerHere = () => owner
/** Like `ownerHere`, but the administrator while one acts as that person. */
export const authorHere = () => author

export const keptWriting = (key: string): FieldValues => written[key] ?? {}

export function keepWriting(key: string, fields: FieldValues): void {
  const all = Object.entries({ ...written, [key]: fields })
  written = Object.fromEntries(all.filter(([, changed]) => Object.keys(changed).length))
  store()
}
