import type { Context } from 'hono'
import { resources } from '../resources'
import { callOf, type Env } from './context'
import { Refusal } from './refusal'
import type { AnyServed } from './serves'

function find(resource: string, method: string): AnyServed | undefined {
  const all: Partial<Record<string, Record<string, AnyServed>>> = resources
  const methods = Object.hasOwn(all, resource) ? all[resource] : undefined
  return methods && Object.hasOwn(methods, method) ? methods[method] : undefined
}

export async function remoteCalls(context: Context<Env>): Promise<Response> {
  const resource = context.req.path.replace('/api/v1/', '')
  const method = context.get('method') ?? ''
  const served = find(resource, method)
  if (!served) throw new Refusal(404, { message: `The local service has no method "${method}" on /v1/${resource}` })
  if (served.open) return Response.json(served.open(context.get('world')))

  const call = callOf(context)
  const run = served.either ?? (call.args.isNested ? served.nested : served.flat)
  if (!run) {
    const place = served.nested ? 'under "data"' : 'beside "method"'
    throw new Refusal(400, { message: `"${method}" takes its arguments ${place}` })
  }
  return Response.json((await run(call)) ?? { success: true })
}
