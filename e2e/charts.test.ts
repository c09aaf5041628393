import { expect, test } from './fixtures'

test('a chart is drawn when it comes near the view, and every chart for the printer', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/ui-dashboard')
  const drawing = (name: string) => page.getByRole('img', { name }).locator('canvas')
  await expect(drawing('Activity Type Distribution')).toBeVisible()
  const below = page.getByRole('img', { name: 'Most Changed Fields' })
  const { y, height } = (await below.boundingBox()) ?? {}
  await expect(drawing('Most Changed Fields')).toHaveCount(0)
  await below.scrollIntoViewIfNeeded()
  await expect(drawing('Most Changed Fields')).toBeVisible()
  await page.evaluate(() => scrollTo(0, 0))
  expect(await below.boundingBox()).toMatchObject({ y, height })

  await expect(drawing('Daily Trend (30d)')).toHaveCount(0)
  await page.pdf()
  await expect(drawing('Daily Trend (30d)')).toHaveCount(1)
})
