import { Hono, type Context } from 'hono'
import type { AnswerAt, Path, PlacesIn, SentTo } from '@/types/remote/paths'
import { checkStaff } from '../resources/staffOnly'
import { callOf, visitOf, type Call, type Env, type Visit } from './context'

type KeysOf<Sent> = Sent extends FormData ? string : Sent extends unknown ? keyof Sent & string : never

interface Asked<P extends Path> {
  /** Values for the places that the path leaves open, such as `:id`. */
  at: Record<PlacesIn<P>, string>
  request: Request
}

type Answered<P extends Path> = AnswerAt<P> | Response | Promise<AnswerAt<P> | Response>

type ServedPath<P extends Path> =
  | ((call: Call<KeysOf<NonNullable<SentTo<P>[0]>>> & Asked<P>) => Answered<P>)
  /** Answers visitors too, before anybody has signed in. */
  | { open: (visit: Visit<KeysOf<NonNullable<SentTo<P>[0]>>> & Asked<P>) => Answered<P> }

/** The local service's answers at these paths, with the arguments that the client sends. */
export type ServesPaths<P extends Path = Path> = { [Name in P]: ServedPath<Name> }

interface AnyAsked {
  at: Record<string, string>
  request: Request
}

type AnyServed = ((call: Call & AnyAsked) => unknown) | { open: (visit: Visit & AnyAsked) => unknown }

async function answer(served: AnyServed, context: Context<Env>): Promise<unknown> {
  const asked = { at: context.req.param(), request: context.req.raw }
  if ('open' in served) return served.open({ ...visitOf(context), ...asked })
  const call = callOf(context)
  if (context.req.path.startsWith('/api/v1/admin/')) checkStaff(call)
  return served({ ...call, ...asked })
}

export function pathRoutes(paths: ServesPaths): Hono<Env> {
  const routes = new Hono<Env>()
  // In reverse order, so that a fixed word comes before the open place that would match it: "/options" before "/:id".
  const entries = Object.entries<AnyServed>(paths).sort(([one], [other]) => (one < other ? 1 : -1))
  for (const [key, served] of entries) {
    const [verb = '', path = ''] = key.split(' ')
    routes.on(verb, path, async (context) => {
      const answered = await answer(served, context)
      return answered instanceof Response ? answered : Response.json(answered)
    })
  }
  return routes
}
