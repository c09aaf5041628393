import type { Context } from 'hono'
import type { World } from '../world/world'
import type { Args } from './args'
import { Refusal } from './refusal'
import type { Session, Sessions } from './sessions'

export interface Env {
  Variables: { world: World; sessions: Sessions; session: Session | null; args: Args; method: string | null }
}

/** A request and its sender, who may not be signed in. */
export interface Visit<Key extends string = string> {
  world: World
  sessions: Sessions
  session: Session | null
  args: Args<Key>
  /** The origin that client and service share. */
  origin: string
}

/** A request of a user who is signed in. */
export interface Call<Key extends string = string> extends Visit<Key> {
  session: Session
  /** The signed-in user. */
  user: Session['person']
}

export function visitOf(context: Context<Env>): Visit {
  const { world, sessions, session, args } = context.var
  return { world, sessions, session, args, origin: new URL(context.req.url).origin }
}

/** The call of the signed-in user. A visitor's request is refused. */
export function callOf(context: Context<Env>): Call {
  const { session, ...visit } = visitOf(context)
  if (!session) throw new Refusal(401, { message: 'Unauthenticated.' })
  return { ...visit, session, user: session.person }
}
