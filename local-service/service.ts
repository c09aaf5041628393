import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { getRequestListener } from '@hono/node-server'
import { Sockets } from './channels/sockets'
import { createApp } from './http/app'
import type { Behaviour } from './http/behaviour'
import { Sessions } from './http/sessions'
import { signInElsewhere } from './resources/devices'
import { createWorld, USUAL_SIZE, type WorldSize } from './world/createWorld'
import { isOpen } from './world/figures'
import { toTrade } from './world/tradeRecord'
import type { World } from './world/world'

export interface ServiceOptions {
  seed?: number
  size?: Partial<WorldSize>
  /** The clock, in epoch ms. A test gives its own and moves it. */
  now?: () => number
}

export interface LocalService {
  readonly world: World
  readonly sessions: Sessions
  /** Answers the service's own paths and leaves all others to `next`. */
  handle: (request: IncomingMessage, response: ServerResponse, next: () => void) => void
  upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => void
  /** Begins a new world, in which nobody is signed in and the service behaves well. */
  reset: () => void
  /** Makes the service slow or faulty. Without an argument it behaves well again. */
  behave: (behaviour?: Behaviour) => void
  /** Lets the world catch up with its clock and sends what has changed. Runs by itself once a second. */
  tick: () => void
  dropConnections: () => void
  close: () => void
}

const OWN_PATHS = [
  '/api/',
  '/sanctum/',
  '/broadcasting/',
  '/auth/google',
  '/auth/telegram',
  '/auth/broker',
  '/auth/pay',
  '/auth/cards',
  '/auth/seats',
  '/auth/machines',
]
/** Headers that whoever serves the client has to send with the page, since the page can't set them itself. */
const PAGE_HEADERS = {
  'content-security-policy': "frame-ancestors 'none'",
  'x-content-type-options': 'nosniff',
  'referrer-policy': 'strict-origin',
}
const LIVE_TRADES = 'private-trades.open.'
/** How many open positions of a user are sent in each second. With more, they take turns. */
const UPDATES_PER_TICK = 50

export function createLocalService({ seed = 7, size, now = Date.now }: ServiceOptions = {}): LocalService {
  const create = () => {
    const world = createWorld({ seed, now }, { ...USUAL_SIZE, ...size })
    world.listen(({ channel, event, payload }) => sockets.isHeard(channel) && sockets.send(channel, event, payload()))
    world.isHeardTogether = sockets.isHeardTogether
    const sessions = new Sessions(now)
    signInElsewhere(world, sessions)
    return { world, sessions, behaviour: {} as Behaviour }
  }
  const sockets = new Sockets(() => run())
  let state = create()
  let timer: NodeJS.Timeout | undefined
  let sentAt = state.world.time()
  let turn = 0

  const listener = getRequestListener(createApp(() => state).fetch)

  const tick = () => {
    const { world } = state
    world.advance()
    if (world.time() === sentAt) return
    sentAt = world.time()
    for (const userId of sockets.idsHeard(LIVE_TRADES)) {
      const open = world.positionsOf(userId).filter(isOpen)
      const due = [...open, ...open].slice(turn % (open.length || 1)).slice(0, Math.min(open.length, UPDATES_PER_TICK))
      for (const position of due)
        sockets.send(`${LIVE_TRADES}${userId}`, 'trade.updated', { trade: toTrade(world, position) })
    }
    turn += UPDATES_PER_TICK
  }

  const rest = () => {
    clearInterval(timer)
    timer = undefined
  }

  /** The market only moves while somebody is connected. The timer never keeps the process alive. */
  const run = () => {
    timer ??= setInterval(() => (sockets.count ? tick() : rest()), 1000).unref()
  }

  return {
    get world() {
      return state.world
    },
    get sessions() {
      return state.sessions
    },
    handle(request, response, next) {
      for (const [name, value] of Object.entries(PAGE_HEADERS)) response.setHeader(name, value)
      const path = request.url ?? '/'
      const isOwn =
        OWN_PATHS.some((own) => path.startsWith(own)) || (request.method === 'HEAD' && path.startsWith('/app/'))
      if (isOwn) void listener(request, response)
      else next()
    },
    upgrade(request, socket, head) {
      if (request.url?.startsWith('/app/')) sockets.accept(request, socket, head)
    },
    reset() {
      sockets.drop()
      state = create()
    },
    behave: (behaviour = {}) => void (state.behaviour = behaviour),
    tick,
    dropConnections: () => sockets.drop(),
    close() {
      rest()
      sockets.drop()
    },
  }
}
