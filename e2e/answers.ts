import type { Page, Request } from '@playwright/test'

/** Whether a request is the given call, named by its method or by the end of its address. */
const asksFor = (request: Request, call: string) =>
  call.startsWith('/')
    ? new URL(request.url()).pathname.endsWith(call)
    : Boolean(request.postData()?.includes(`"${call}"`))

/**
 * From now on the service carries out this call, but the page never gets the answer. `then` runs after each call. The
 * returned record counts the calls.
 */
export async function loseAnswersTo(page: Page, call: string, then = () => {}): Promise<{ sent: number }> {
  const count = { sent: 0 }
  await page.route('**/api/**', async (route) => {
    if (!asksFor(route.request(), call)) return route.fallback()
    count.sent += 1
    await route.fetch()
    then()
    return route.abort()
  })
  return count
}

/** From now on this call's answers wait until the returned function is called. */
export async function holdAnswersTo(page: Page, call: string): Promise<() => void> {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/api/**', async (route) => {
    if (asksFor(route.request(), call)) await released
    return route.fallback()
  })
  return release
}
