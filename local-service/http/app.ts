import { setTimeout as pause } from 'node:timers/promises'
import { getConnInfo } from '@hono/node-server/conninfo'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { channelAuth } from '../channels/auth'
import { brokerPage } from '../resources/broker'
import { checkoutPage } from '../resources/checkoutPage'
import { cardProviderPages } from '../resources/cardProvider'
import { googlePage } from '../resources/google'
import { seatCheckoutPage } from '../resources/investments'
import { linkPages } from '../resources/linking'
import { machinePages } from '../resources/machine'
import { paths } from '../resources/paths'
import { platformFileDownload } from '../resources/platformFiles'
import { supportFiles } from '../resources/support'
import { isStaff } from '../world/people'
import type { World } from '../world/world'
import { Args, queryFields } from './args'
import { misbehaviourFor, type Behaviour } from './behaviour'
import type { Env } from './context'
import { deviceOf } from './devices'
import { pathRoutes } from './pathRoutes'
import { Refusal } from './refusal'
import { remoteCalls } from './remoteCalls'
import { keepCookie } from './sessionCookie'
import type { Sessions } from './sessions'

interface State {
  world: World
  sessions: Sessions
  behaviour: Behaviour
}

/** `state` is called for each request, so that a test can reset the world under a running server. */
export function createApp(state: () => State): Hono<Env> {
  const app = new Hono<Env>()

  app.use(compress())
  app.use(async (context, next) => {
    const { world, sessions, behaviour } = state()
    const body = await readBody(context.req.raw)
    const method = typeof body.method === 'string' ? body.method : null
    const path = context.req.path.replace(/^\/api(?=\/)/, '')

    const { delay, failure } = misbehaviourFor(behaviour, method, path)
    if (delay) await pause(delay)
    if (failure) return Response.json(failure.body ?? { message: 'Server Error' }, { status: failure.status })

    world.advance()
    context.set('world', world)
    context.set('sessions', sessions)
    const session = sessions.find(context.req.header('authorization'))
    if (session) sessions.use(session, deviceOf(context.req.header('user-agent'), getConnInfo(context).remote.address))
    // The staff see all users, so the crowd is made as soon as one of the staff asks for anything.
    if (session && isStaff(session.person)) world.crowd()
    context.set('session', session)
    context.set('args', new Args(queryFields(context.req.queries()), body))
    context.set('method', method)
    await next()
    if (session) keepCookie(context, session)
    context.header('cache-control', 'no-store')
  })

  app.get('/sanctum/csrf-cookie', (context) => {
    context.header('set-cookie', `XSRF-TOKEN=${crypto.randomUUID()}; Path=/; SameSite=Lax`)
    return context.body(null, 204)
  })
  // Only HEAD requests get here, by which the client asks whether the server is back.
  app.get('/app/*', (context) => context.body(null, 200))
  app.route('/auth/google', googlePage)
  app.route('/auth/broker', brokerPage)
  app.route('/auth/pay', checkoutPage)
  app.route('/auth/seats', seatCheckoutPage)
  app.route('/auth/cards', cardProviderPages)
  app.route('/auth/machines', machinePages)
  app.route('/auth', linkPages)
  app.route('/broadcasting/auth', channelAuth)
  app.route('/api/v1/support/files', supportFiles)
  app.route('/api/v1/admin/platform-files', platformFileDownload)
  app.route('/api/v1', pathRoutes(paths))
  app.on(['POST', 'OPTIONS'], '/api/v1/*', remoteCalls)

  app.notFound((context) => context.json({ message: `${context.req.method} ${context.req.path} is unknown` }, 404))
  app.onError((error) => {
    if (error instanceof Refusal) return Response.json(error.body, { status: error.status })
    console.error(error)
    return Response.json({ message: 'Server Error' }, { status: 500 })
  })
  return app
}

/** Reads the fields of a JSON or form body. Files are left to the routes that take them. */
async function readBody(request: Request): Promise<Record<string, unknown>> {
  const type = request.headers.get('content-type') ?? ''
  const copy = request.clone()
  if (type.includes('json')) return (await copy.json().catch(() => ({}))) as Record<string, unknown>
  if (type.includes('form')) return Object.fromEntries(await copy.formData().catch(() => new FormData()))
  return {}
}
