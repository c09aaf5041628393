import { framesIn, longFrames } from './frames.mjs'
import { openScreen } from './screen.mjs'

const SECONDS = 8

/** Counts the frames that are lost while a list of bots scrolls down and up again. */
export async function measureBots(browser, path, person) {
  const viewport = { width: 1366, height: 768 }
  const { page, close } = await openScreen(browser, path, { size: { bots: 300 }, person, viewport })
  await page.locator('.cards > li, tbody > tr').first().waitFor()
  await page.waitForTimeout(3000)
  await page.evaluate(() => (window.bench.frames = []))
  const started = Date.now()
  while (Date.now() - started < SECONDS * 1000) {
    await page.mouse.wheel(0, Date.now() - started < SECONDS * 500 ? 120 : -120)
    await page.waitForTimeout(30)
  }
  const frames = await page.evaluate(() => window.bench.frames)
  await close()
  return { ...framesIn([frames]), 'over 50 ms': longFrames(frames, 50) }
}
