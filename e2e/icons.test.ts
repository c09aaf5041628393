/*
 * Compares the small icon font with the whole one, by what the browser requests and by what it
 * draws. The test first collects the icon names on a screen, then enters a name outside the small
 * font and waits for the second font. The drawing function is handed to the page and runs there,
 * so it can't use anything from this module's scope.
 */
import { expect, test } from './fixtures'

/** Runs in the page. Tells which icons the client's own small font draws otherwise than the whole font. */
async function drawnOtherwise(names: string[]): Promise<string[]> {
  const fonts = ["48px 'Icons in use'", "48px 'Material Icons'"]
  // A canvas doesn't wait for a font: text drawn before it has loaded would come out in a fallback
  // font.
  await Promise.all(fonts.map((font) => document.fonts.load(font)))
  const canvas = new OffscreenCanvas(1000, 60)
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error('Nothing can be drawn here')
  const drawn = (font: string, name: string) => {
    context.clearRect(0, 0, canvas.width, canvas.height)
    context.font = font
    context.fillText(name, 0, 50)
    return context.getImageData(0, 0, canvas.width, canvas.height).data.join()
  }
  // Equal pixels collapse into one entry of the set, so a size of 2 means that the fonts differ.
  return names.filter((name) => new Set(fonts.map((font) => drawn(font, name))).size > 1)
}

test('a small font draws the icons in use, and the whole one comes with any other', async ({
  page,
  openAs,
  settled,
}) => {
  const fonts: string[] = []
  page.on('request', (request) => {
    if (request.resourceType() === 'font') fonts.push(new URL(request.url()).pathname)
  })
  await openAs('Administrator', '/admin/onboarding-steps')
  await settled()
  await page.getByRole('button', { name: 'Edit Step' }).first().click()
  const dialog = page.getByRole('dialog')
  const names = await page.locator('.material-icons').allTextContents()
  expect(names.length).toBeGreaterThan(20)
  expect(fonts).toEqual([expect.stringMatching(/\/icons-.*\.woff2$/)])

  await dialog.getByLabel('Icon (Material Icon)').fill('sailing')
  const icon = dialog.getByText('sailing', { exact: true })
  // Letters that form no icon are drawn one by one, each as wide as an icon.
  await expect
    .poll(() =>
      icon.evaluate((name) => name.getBoundingClientRect().width / parseFloat(getComputedStyle(name).fontSize)),
    )
    .toBeCloseTo(1, 1)
  expect(fonts).toHaveLength(2)
  expect(await page.evaluate(drawnOtherwise, names)).toEqual([])
  // Shows that the comparison can tell a difference, without which the empty list above would
  // prove little.
  expect(await page.evaluate(drawnOtherwise, ['sailing'])).toEqual(['sailing'])
})
