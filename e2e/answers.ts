import type { Page, Request } from '@playwright/test'

/** What is asked for: a method, or the end of an address. */
const asksFor = (request: Request, call: string) =>
  call.startsWith('/')
    ? new URL(request.url()).pathname.endsWith(call)
    : Boolean(request.postData()?.includes(`"${call}"`))

/** From now on this call is carried out, but its answer never comes. Counts how often it was sent; `then` follows each. */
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

/** From now on answers to this call wait until they are released. */
export async function holdAnswersTo(page: Page, call: string): Promise<() => void> {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/api/**', async (route) => {
    if (asksFor(route.request(), call)) await released
    return route.fallback()
  })
  return release
}
