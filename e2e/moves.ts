import type { Locator, Page } from '@playwright/test'

interface AppElement extends Element {
  __vue_app__: {
    config: {
      globalProperties: {
        $router: { getRoutes: () => { path: string }[]; push: (to: string) => Promise<unknown> }
      }
    }
  }
}

/** Waits until the client has taken over the page, as it does once its first screen is there. */
const isMounted = (page: Page) => page.waitForFunction(() => '__vue_app__' in (document.querySelector('#app') ?? {}))

/** The paths of the client's own route table, read from the page. */
export async function routeTable(page: Page): Promise<string[]> {
  await isMounted(page)
  const paths = await page.evaluate(() => {
    const root = document.querySelector('#app') as AppElement
    return root.__vue_app__.config.globalProperties.$router.getRoutes().map(({ path }) => path)
  })
  const filled = paths.map((path) => path.replace(/:catchAll.*/, 'nowhere'))
  return [...new Set(filled)].filter((path) => path !== '/logout').sort()
}

/** Opens a screen inside the page, as a click on a link does. Returns the path to which it led. */
export async function visit(page: Page, path: string): Promise<string> {
  await isMounted(page)
  return page.evaluate(async (to) => {
    const root = document.querySelector('#app') as AppElement
    await root.__vue_app__.config.globalProperties.$router.push(to)
    return location.pathname
  }, path)
}

/**
 * Sends the second half of a double click to the first row's first button, as soon as the row with this text has moved
 * up to the first place.
 */
export const endDoubleClick = (page: Page, text: string) =>
  page.evaluate(
    (text) =>
      new Promise<void>((resolve) => {
        let second: MouseEvent | undefined
        const begin = ({ clientX, clientY }: MouseEvent) => {
          // The event is made now, since it keeps the time of its making.
          second = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 2, clientX, clientY })
        }
        document.addEventListener('click', begin, { capture: true, once: true })
        const watcher = new MutationObserver(() => {
          const row = document.querySelector('tbody tr')
          if (!second || !row?.textContent.includes(text)) return
          watcher.disconnect()
          row.querySelector('button')?.dispatchEvent(second)
          resolve()
        })
        watcher.observe(document.body, { childList: true, characterData: true, subtree: true })
      }),
    text,
  )

/** The names of all steps that the page asks the service for from now on: the method, or the end of the address. */
export function watchSteps(page: Page): string[] {
  const steps: string[] = []
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (!pathname.startsWith('/api/') || request.method() === 'GET') return
    const name = /"method":"(\w+)"/.exec(request.postData() ?? '')?.[1] ?? pathname.split('/').pop() ?? ''
    if (!/^get[A-Z]|(List|Summary|Status|Stats|Overview)$|^(batch|frontend-errors|auth)$/.test(name)) steps.push(name)
  })
  return steps
}

/** Hides the page, as another tab in front of it does, or shows it again. */
export const setVisibility = (page: Page, state: DocumentVisibilityState) =>
  page.evaluate((state) => {
    Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => state })
    document.dispatchEvent(new Event('visibilitychange'))
  }, state)

/** Presses keys without a pause between them, however busy the machine is. */
export const typeAtOnce = ({ keyboard }: Page, text: string) => Promise.all([...text].map((key) => keyboard.press(key)))

/** Taps twice in one place without a pause, whatever stands there at the second tap. */
export async function tapTwice(page: Page, target: Locator): Promise<void> {
  await target.scrollIntoViewIfNeeded()
  const place = await target.boundingBox()
  if (!place) throw new Error('There is nothing to tap')
  const middle = [place.x + place.width / 2, place.y + place.height / 2] as const
  await Promise.all([page.touchscreen.tap(...middle), page.touchscreen.tap(...middle)])
}

/** Gives the page a phone app's bridge, as far as Android's Back button needs one. Call it before the page opens. */
export const installBackButton = (page: Page) =>
  page.addInitScript(() => {
    const App = {
      addListener: (event: string, listener: () => void) => window.addEventListener(event, listener),
      minimizeApp: () => console.info('The app is left'),
    }
    Object.assign(window, { Capacitor: { isNativePlatform: () => false, Plugins: { App } } })
  })

/** Presses Android's Back button in the phone app. On the first page there is none to go back to. */
export const pressBackButton = (page: Page, { canGoBack = true } = {}) =>
  page.evaluate((event) => window.dispatchEvent(Object.assign(new Event('backButton'), event)), { canGoBack })
