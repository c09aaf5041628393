import { confirmAction } from '@/shared/confirmAction'
import type { SessionUser } from '@/types/session'

const nameOf = ({ name, email }: SessionUser) => email || name

/**
 * Anybody can send a link that signs in. One that leads into another person's account asks first: who doesn't notice
 * would work there, and leave the keys of a broker.
 */
export const mayTakeOver = async (present: SessionUser, next: SessionUser): Promise<boolean> =>
  String(present.id) === String(next.id) ||
  confirmAction({
    title: 'Switch to another account?',
    message: `You are signed in as ${nameOf(present)}. This link signs you in as ${nameOf(next)}. Go on only if that account is yours, too.`,
    ok: 'Switch account',
    cancel: 'Stay signed in',
    danger: true,
  })
