import { expect, test } from './fixtures'

test('the guide brings each section to the top, and leads to its screen', async ({ page, openAs }) => {
  await openAs('Trader', '/documentation')
  await expect(page.getByText('v2.8.1')).toBeVisible()
  const jumps = page.getByRole('navigation', { name: 'Sections' }).getByRole('button')
  await expect(jumps).toHaveCount(13)
  const header = (await page.locator('.q-header').boundingBox())?.height ?? 0
  for (const [label, section] of [
    ['Service', 'Service Status'],
    ['Reports', 'Reports'],
  ] as const) {
    await jumps.filter({ hasText: label }).click()
    const top = async () => (await page.getByRole('region', { name: section, exact: true }).boundingBox())?.y
    await expect.poll(async () => Math.abs(((await top()) ?? 0) - header)).toBeLessThan(2)
  }
  await page.getByRole('button', { name: 'Back to top' }).click()
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
  await page.getByRole('link', { name: 'Open Reports' }).click()
  await expect(page).toHaveURL(/\/reports$/)
})

test('a search narrows the questions and leaves open what was open', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const questions = page.locator('.fold-panel').getByRole('button')
  await expect(questions).toHaveCount(34)
  const first = page.getByRole('button', { name: 'What is Orvix Bot?' })
  await first.focus()
  await page.keyboard.press('Enter')
  await expect(page.getByText('Your money stays with your broker.')).toBeVisible()

  const search = page.getByRole('searchbox', { name: 'Search questions' })
  await search.fill('STATIC IP')
  await expect(first).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'What do I need for live trading?' })).toBeVisible()
  await expect(page.locator('.fold-panel [aria-expanded=true]')).toHaveCount(0)

  await search.fill('no such thing')
  await expect(page.getByText('No matching questions found')).toBeVisible()
  await expect(page.getByText('Still have questions?')).toHaveCount(0)
  await expect(page.getByText('Join our community')).toBeVisible()

  await search.fill('  ')
  await expect(questions).toHaveCount(34)
  await expect(first).toHaveAttribute('aria-expanded', 'true')
  await page.getByRole('link', { name: 'Start Chat' }).click()
  await expect(page).toHaveURL(/\/support$/)
})
