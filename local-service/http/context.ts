import type { Context } from 'hono'
import type { World } from '../world/world'
import type { Args } from './args'
import { Refusal } from './refusal'
import type { Session, Sessions } from './sessions'

export interface Env {
  Variables: { world: World; sessions: Sessions; session: Session | null; args: Args; method: string | null }
}

/** What a request carries of whoever sent it, signed in or not. */
export interface Visit<Key extends string = string> {
  world: World
  sessions: Sessions
  session: Session | null
  args: Args<Key>
  /** The address that client and service share. */
  origin: string
}

/** The request of somebody who is signed in. */
export interface Call<Key extends string = string> extends Visit<Key> {
  session: Session
  /** Who is signed in. */
  user: Session['person']
}

export function visitOf(context: Context<Env>): Visit {
  const { world, sessions, session, args } = context.var
  return { world, sessions, session, args, origin: new URL(context.req.url).origin }
}

/** Refuses whoever is not signed in. */
export function callOf(context: Context<Env>): Call {
  const { session, ...visit } = visitOf(context)
  if (!session) throw new Refusal(401, { message: 'Unauthenticated.' })
  return { ...visit, session, user: session.person }
}
