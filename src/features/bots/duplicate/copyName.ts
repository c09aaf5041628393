import { LONGEST_NAME, NAME_CHARACTERS } from '../widgets/settings/botName'

const LAST_COPY = 99

const isTaken = (name: string, taken: readonly string[]) =>
  taken.some((other) => other.toLowerCase() === name.toLowerCase())

/** Says why a bot can't have this name beside bots of the `taken` names, or null if it can. */
export function nameProblem(name: string, taken: readonly string[]): string | null {
  const trimmed = name.trim()
  if (!trimmed) return 'Bot name is required.'
  if (trimmed.length > LONGEST_NAME) return `Bot name may not be greater than ${LONGEST_NAME} characters.`
  if (!NAME_CHARACTERS.test(trimmed)) {
    return 'Bot name may only contain letters, numbers, spaces and symbols ( ) #.'
  }
  return isTaken(trimmed, taken) ? 'A bot with this name already exists.' : null
}

/** Finds the first free name of the form "Source (Copy)", "Source (Copy 2)" and so on. */
export function copyName(source: string, taken: readonly string[]): string {
  const base = source.trim() || 'Bot'
  for (let copy = 1; ; copy++) {
    const suffix = copy === 1 ? ' (Copy)' : ` (Copy ${copy})`
    const name = base.slice(0, LONGEST_NAME - suffix.length).trim() + suffix
    if (copy === LAST_COPY || !isTaken(name, taken)) return name
  }
}
