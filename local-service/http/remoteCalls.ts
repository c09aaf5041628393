import type { Context } from 'hono'
import { resources } from '../resources'
import * as appStatus from '../resources/appStatus'
import type { World } from '../world/world'
import { callOf, type Env } from './context'
import { Refusal } from './refusal'

/** Asked before anybody has signed in. */
const forEverybody: Record<string, Record<string, (world: World) => unknown>> = { system: appStatus }

function find<Method>(all: Record<string, Record<string, Method>>, resource: string, method: string) {
  const methods = Object.hasOwn(all, resource) ? all[resource] : undefined
  return methods && Object.hasOwn(methods, method) ? methods[method] : undefined
}

export async function remoteCalls(context: Context<Env>): Promise<Response> {
  const address = context.req.path.replace('/api/v1/', '')
  const resource = address.replace(/[-/]([a-z])/g, (_, letter: string) => letter.toUpperCase())
  const method = context.get('method') ?? ''

  const open = find(forEverybody, resource, method)
  if (open) return Response.json(open(context.get('world')))

  const run = find(resources, resource, method)
  if (!run) throw new Refusal(404, { message: `The local service has no method "${method}" on /v1/${address}` })
  return Response.json((await run(callOf(context))) ?? { success: true })
}
