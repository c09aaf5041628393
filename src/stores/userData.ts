/**
 * A store that holds data of one person. Each registers itself when it is made, so that the session store needs to know
 * none of them.
 */
interface Holder {
  forget: () => void
  /** Whether the data is kept while nobody is signed in, and dropped only when somebody else signs in. */
  outlivesSignOut: boolean
}

const holders = new Set<Holder>()

export function holdsUserData(forget: () => void, { outlivesSignOut = false } = {}): void {
  holders.add({ forget, outlivesSignOut })
}

export function forgetUserData(reason: 'signed-out' | 'other-user'): void {
  for (const holder of holders) if (reason === 'other-user' || !holder.outlivesSignOut) holder.forget()
}
