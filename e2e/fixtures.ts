import { resolve } from 'node:path'
import { test as base, expect, type Page, type Request } from '@playwright/test'
import basicSsl from '@vitejs/plugin-basic-ssl'
import { preview, type Connect, type Plugin } from 'vite'
import { createLocalService, type LocalService } from '../local-service/service'
import { localService } from '../local-service/vitePlugin'
import { demoAccounts, type Person } from '../local-service/world/people'

export type Account = 'Trader' | 'Administrator' | 'New user' | 'Enterprise trader' | 'New trader'

export function personOf({ world }: LocalService, account: Account): Person {
  const person = world.person(demoAccounts.find(({ label }) => label === account)?.id)
  if (!person) throw new Error(`Nobody is called ${account}`)
  return person
}

interface TestFixtures {
  /** Puts a person's session into the browser, as if signed in earlier, and opens a screen. */
  openAs: (account: Account, path: string) => Promise<void>
  /**
   * Faults of the page: errors, logged or uncaught, and requests that the service doesn't know. A test fails when any
   * are left at its end; a test that provokes faults empties the list.
   */
  problems: string[]
  /**
   * Waits until all requests of the page are answered. Unlike "networkidle", this also works after a move inside the
   * page.
   */
  settled: () => Promise<void>
}

interface WorkerFixtures {
  /** The worker's own service. Every test begins with a new world. */
  service: LocalService
  origin: string
}

/**
 * Every test begins at this moment, a Saturday at noon in India, so that none depends on the hour at which it runs. The
 * market is then a simulated one. BEGIN_AT names another moment.
 */
const BEGINNING = Date.parse(process.env.BEGIN_AT ?? '2026-03-14T12:00:00+05:30')

/**
 * The service's clock stands still, and so does the world: prices stay, no bot trades, nobody answers. However long a
 * test takes, only its own steps change the figures that it counts.
 */
let now = BEGINNING

/** Moves the service's clock, for tests that need the world to go on by itself. */
export function passTime(seconds: number): void {
  now += seconds * 1000
}

/** Runs in the page. Its clock begins at the tests' moment too, but goes on. */
function shiftClock(by: number): void {
  const Actual = Date
  globalThis.Date = new Proxy(Actual, {
    construct: (target, args) =>
      (args.length ? Reflect.construct(target, args) : new Actual(Actual.now() + by)) as Date,
    get: (target, key) => (key === 'now' ? () => Actual.now() + by : Reflect.get(target, key)),
  })
}

/**
 * Runs in the page. A test presses the next button at once, where a person has to read first. This tells the client
 * that all clicks of a mouse come a second apart, except those that the browser itself counts as a double click. Taps
 * keep their distance, since only that tells a double tap. They come a second later than they do, so that none seems to
 * follow at once when rows have moved. Keys are pressed only after everything has been read.
 */
function spaceClicks(): void {
  const clicks = new WeakMap<Event, number>()
  const made = Object.getOwnPropertyDescriptor(Event.prototype, 'timeStamp')
  let count = 0
  Object.defineProperty(Event.prototype, 'timeStamp', {
    get(this: Event): number {
      const time = Number(made?.get?.call(this))
      if (this instanceof KeyboardEvent) return Infinity
      if (!(this instanceof PointerEvent) || this.type !== 'click') return time
      if (this.pointerType === 'touch') return time + 1000
      if (this.pointerType === 'mouse' && !clicks.has(this)) clicks.set(this, ++count)
      return time + 1000 * (clicks.get(this) ?? 0)
    },
  })
}

/**
 * Milliseconds by which the service's answers come late, in turn. LATE names them: "700" for a slow line, "0,2000,500"
 * for answers that overtake each other.
 */
const delays = process.env.LATE?.split(',').map(Number) ?? []

/** Half of a delay passes before the service learns of a request, half before the page learns of the answer. */
function slowLine(): Plugin {
  let count = 0
  const slowDown: Connect.NextHandleFunction = (_request, response, next) => {
    const halfway = (delays[count++ % delays.length] ?? 0) / 2
    const late = (step: 'writeHead' | 'flushHeaders' | 'write' | 'end') => {
      const take = response[step].bind(response) as (...parts: unknown[]) => void
      const takeLater = (...parts: unknown[]) => {
        setTimeout(take, halfway, ...parts)
        return true
      }
      return { [step]: takeLater }
    }
    Object.assign(response, late('writeHead'), late('flushHeaders'), late('write'), late('end'))
    setTimeout(next, halfway)
  }
  return {
    name: 'slow-line',
    configurePreviewServer({ middlewares }) {
      for (const path of ['/api', '/sanctum', '/broadcasting', '/auth']) middlewares.use(path, slowDown)
    },
  }
}

const built = resolve(process.env.BUILT ?? '.cache/demo')

/** Serves the built client and a service on one origin, over https as users get them. */
export async function serveClient(service: LocalService, ...plugins: Plugin[]) {
  const server = await preview({
    configFile: false,
    logLevel: 'error',
    build: { outDir: built },
    preview: { port: 0, host: '127.0.0.1' },
    plugins: [basicSsl(), ...plugins, delays.length > 0 && slowLine(), localService(service)],
  })
  const address = server.httpServer.address()
  if (!address || typeof address === 'string') throw new Error('The server has no port')
  return { origin: `https://127.0.0.1:${address.port}`, close: () => server.close() }
}

function watchProblems(page: Page): string[] {
  const problems: string[] = []
  page.on('pageerror', (error) => {
    // Firefox runs a test's first scripts on the blank page too, which has no storage.
    if (page.url() !== 'about:blank') problems.push(`uncaught: ${error.message}`)
  })
  page.on('console', (message) => {
    // The browser logs each event handler that the page's policy blocks, even in markup that the sanitiser only reads.
    const isReadOnly = /\/purify[^/]*\.js$/.test(message.location().url)
    // The page may send a message just before it closes the line. Nobody waits for that message any more.
    const isTooLate = message.text().startsWith('WebSocket is already in CLOSING')
    // The service refuses what a page still asks in a session that has just ended. Where that is a fault, the client logs
    // it, too.
    const isRefusal = message.text().startsWith('Failed to load resource') && message.text().includes(' 401 ')
    if (message.type() === 'error' && !isReadOnly && !isTooLate && !isRefusal)
      problems.push(`logged: ${message.text()} ${message.location().url}`)
  })
  page.on('response', (response) => {
    if (response.status() === 404) problems.push(`unknown: ${response.url()} ${response.request().postData() ?? ''}`)
  })
  return problems
}

/** The requests of the page that have no answer yet. */
function watchRequests(page: Page): Set<Request> {
  const open = new Set<Request>()
  page.on('request', (request) => open.add(request))
  page.on('requestfinished', (request) => open.delete(request))
  page.on('requestfailed', (request) => open.delete(request))
  return open
}

/**
 * Runs in the page. Waits until the client has dealt with an answer: further requests follow within two frames, or as
 * soon as a busy machine gets to them.
 */
const dealtWith = () =>
  new Promise<void>((resolve) => {
    const afterAll = () => requestIdleCallback(() => resolve(), { timeout: 1000 })
    requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(afterAll)))
  })

export const test = base.extend<TestFixtures, WorkerFixtures>({
  service: [
    // eslint-disable-next-line no-empty-pattern -- Playwright reads the names of the fixtures from this pattern.
    async ({}, use) => {
      const service = createLocalService({ now: () => now })
      await use(service)
      service.close()
    },
    { scope: 'worker' },
  ],

  origin: [
    async ({ service }, use) => {
      const { origin, close } = await serveClient(service)
      await use(origin)
      await close()
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ origin, service }, use) => {
    now = BEGINNING
    service.reset()
    service.behave()
    await use(origin)
  },

  problems: [
    async ({ page }, use) => {
      await page.addInitScript(shiftClock, BEGINNING - Date.now())
      await page.addInitScript(spaceClicks)
      const problems = watchProblems(page)
      await use(problems)
      // A soft check here, since a test that has emptied the list can't take later faults off it.
      expect.soft(problems).toEqual([])
      // Requests that a test's routes hold or change may still be on their way.
      await page.unrouteAll({ behavior: 'ignoreErrors' })
    },
    { auto: true },
  ],

  settled: async ({ page }, use) => {
    const open = watchRequests(page)
    // An answer that comes last may still lead to another request, so nothing may be open before that either.
    const unanswered = async () => {
      const before = [...open]
      await page.evaluate(dealtWith)
      return [...new Set([...before, ...open])].map((request) => request.url())
    }
    await use(() => expect.poll(unanswered, { intervals: [10], message: 'Requests without an answer' }).toEqual([]))
  },

  openAs: async ({ page, service }, use) => {
    await use(async (account, path) => {
      const person = personOf(service, account)
      const { token } = service.sessions.start(person)
      const user = JSON.stringify({ id: person.id, name: person.name, email: person.email, role: person.role })
      await page.addInitScript(
        ([token, user]) => {
          if (sessionStorage.getItem('signed-in-by-test')) return
          sessionStorage.setItem('signed-in-by-test', 'yes')
          localStorage.setItem('auth_token', token)
          localStorage.setItem('user_token', user)
        },
        [token, user] as const,
      )
      await page.goto(path)
    })
  },
})

/**
 * Lets the page move when rows arrive above what is read, unless the client holds it, as Safari does. Call it before the
 * page opens.
 */
export const withoutAnchoring = (page: Page) =>
  page.addInitScript(() => {
    CSS.supports = () => false
    addEventListener('DOMContentLoaded', () => (document.body.style.overflowAnchor = 'none'))
  })

/** Waits until the page has joined the channel of the user's notifications. Call it before the page opens. */
export async function hearsNotifications(page: Page, userId: number): Promise<void> {
  const socket = await page.waitForEvent('websocket')
  await socket.waitForEvent('framereceived', ({ payload }) => {
    const text = String(payload)
    return text.includes('subscription_succeeded') && text.includes(`private-user.${userId}`)
  })
}

export { expect }
