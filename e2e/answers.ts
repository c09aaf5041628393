import type { Page } from '@playwright/test'

/** From now on this method is carried out, but its answer never comes. Counts how often it was sent. */
export async function loseAnswersTo(page: Page, method: string): Promise<{ sent: number }> {
  const count = { sent: 0 }
  await page.route('**/api/**', async (route) => {
    if (!route.request().postData()?.includes(`"${method}"`)) return route.fallback()
    count.sent += 1
    await route.fetch()
    return route.abort()
  })
  return count
}

/** From now on answers of this method wait until they are released. */
export async function holdAnswersTo(page: Page, method: string): Promise<() => void> {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/api/**', async (route) => {
    if (route.request().postData()?.includes(`"${method}"`)) await released
    return route.fallback()
  })
  return release
}
