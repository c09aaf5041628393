import { endSession } from '@/shared/loads/sessionGuard'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import type { SessionUser } from '@/types/session'

/**
 * Storage key of the last person's id. Nothing else is kept of them, so whoever comes next to this browser learns
 * nothing.
 */
const LAST_KEY = 'last_person'

/**
 * Returns the id of the person who worked in this browser last. It outlasts a session that ends by itself, and goes
 * with a sign-out.
 */
export const lastPerson = () => localStorage.getItem(LAST_KEY)
export const rememberPerson = (id: string) => localStorage.setItem(LAST_KEY, id)
export const forgetPerson = () => localStorage.removeItem(LAST_KEY)

const nameOf = ({ name, email }: SessionUser) => email || name

/**
 * Decides whether a session that came by a link may begin. Anybody can send such a link. One that leads into another
 * person's account asks first: somebody who doesn't notice would work there, and leave the keys of their broker.
 */
export async function mayBegin(next: SessionUser, present?: SessionUser): Promise<boolean> {
  const known = present ? String(present.id) : lastPerson()
  if (!known || known === String(next.id)) return true
  const before = present ? `You are signed in as ${nameOf(present)}.` : 'Somebody else was signed in here last.'
  return confirmAction({
    title: 'Switch to another account?',
    message: `${before} This link signs you in as ${nameOf(next)}. Go on only if that account is yours, too.`,
    ok: 'Switch account',
    cancel: present ? 'Stay signed in' : 'Stay signed out',
    danger: true,
  })
}

/** Ends the session on this page first: a form that is left unsaved must not hold up a sign-out with a question. */
function signOut(): void {
  endSession()
  window.location.assign('/logout')
}

/**
 * Tells whose session a link has begun in a browser where nobody is known. Such a link is followed without a question,
 * but never without a word.
 */
export function tellWhoseSession(person: SessionUser): void {
  notify('warning', `This link has signed you in as ${nameOf(person)}.`, {
    caption: 'If that account isn’t yours, sign out before you enter anything.',
    timeout: 0,
    actions: [
      { label: 'Sign out', color: 'white', handler: signOut },
      { label: 'It’s mine', color: 'white' },
    ],
  })
}
