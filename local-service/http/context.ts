import type { Context } from 'hono'
import type { World } from '../world/world'
import type { Args } from './args'
import { Refusal } from './refusal'
import type { Session, Sessions } from './sessions'

export interface Env {
  Variables: { world: World; sessions: Sessions; session: Session | null; args: Args; method: string | null }
}

/** What a remote method gets to know of its request. */
export interface Call<Key extends string = string> {
  world: World
  sessions: Sessions
  session: Session
  /** Who is signed in. */
  user: Session['person']
  args: Args<Key>
  /** The address that client and service share. */
  origin: string
}

/** The request of somebody who is signed in; anybody else is refused. */
export function callOf(context: Context<Env>): Call {
  const session = context.get('session')
  if (!session) throw new Refusal(401, { message: 'Unauthenticated.' })
  const { world, sessions, args } = context.var
  return { world, sessions, session, user: session.person, args, origin: new URL(context.req.url).origin }
}
