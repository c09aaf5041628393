import { framesIn } from './frames.mjs'
import { openScreen } from './screen.mjs'

const SWIPES = 30
const FRAME = 1000 / 60

/**
 * Finds tasks within `length` milliseconds after a mark that took the page's main thread more than a frame. They are
 * measured in processor time, which doesn't depend on how busy the machine is.
 */
function longTasks({ traceEvents }, length) {
  const marks = traceEvents.filter(({ name }) => name === 'swiped')
  const isMoving = ({ ts }) => marks.some((mark) => ts >= mark.ts && ts < mark.ts + length * 1000)
  const { pid, tid } = marks[0]
  return traceEvents.filter(
    (event) =>
      event.pid === pid &&
      event.tid === tid &&
      event.name === 'ThreadControllerImpl::RunTask' &&
      event.tdur / 1000 > FRAME &&
      isMoving(event),
  ).length
}

/**
 * Counts the frames that are lost while a swiped page moves for `glide` milliseconds, on trades that still had to load.
 */
export async function measureSwipes(browser, path, glide) {
  const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, deviceScaleFactor: 3 }
  const { page, devtools, close } = await openScreen(browser, path, { size: { openPositions: 10 }, ...phone })
  await page.getByRole('article').first().waitFor()
  await page.waitForTimeout(3000)
  await browser.startTracing(page, { categories: ['toplevel', 'devtools.timeline', 'blink.user_timing'] })

  const touch = (type, y) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 195, y }] })
  const runs = []
  for (let swipe = 0; swipe < SWIPES; swipe++) {
    await page.evaluate(() => {
      // A card first scrolls inside: at its end the next swipe turns the page.
      for (const box of document.querySelectorAll('section:not([inert]) *')) box.scrollTop = box.scrollHeight
    })
    await touch('touchStart', 600)
    for (let y = 570; y >= 450; y -= 30) await touch('touchMove', y)
    await page.evaluate(() => {
      window.bench.frames = []
      performance.mark('swiped')
    })
    await touch('touchEnd')
    await page.waitForTimeout(glide)
    runs.push(await page.evaluate(() => window.bench.frames))
    await page.waitForTimeout(500)
  }
  const trace = JSON.parse((await browser.stopTracing()).toString())
  await close()
  return { ...framesIn(runs), 'long tasks': `${longTasks(trace, glide)} in ${SWIPES} swipes` }
}
