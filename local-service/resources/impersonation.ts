import type { ImpersonationGrant } from '@/types/session'
import type { Call } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import { lookCloser } from '../world/closerLook'
import { toSessionUser } from '../world/people'

/** For staff. Begins a session as another user, which remembers the administrator. */
export function impersonateUser({ world, sessions, user, args }: Call): { data: ImpersonationGrant } {
  const target = world.person(args.number('userId'))
  if (!target) throw notFound('User')
  lookCloser(world, target)
  const { token } = sessions.start(target, user)
  return {
    data: {
      token,
      user: toSessionUser(target),
      impersonating: { admin_id: user.id, target_user_name: target.name, target_user_email: target.email },
    },
  }
}

/** Ends the session as another user and gives the administrator's back. Only an administrator's session can do this. */
export function stopImpersonating({ sessions, session }: Call) {
  if (!session.actor) throw new Refusal(403, { message: 'Nobody acts as this user.' })
  sessions.revoke(session.token)
  const { token, person } = sessions.start(session.actor)
  return { data: { token, user: toSessionUser(person) } }
}
