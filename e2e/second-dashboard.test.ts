import { expect, test } from './fixtures'

test('both dashboards show the same result', async ({ page, openAs, settled }) => {
  await openAs('Trader', '/dashboard')
  await settled()
  const lines = page.locator('.info-strip section')
  const hero = page.getByRole('region', { name: 'Net profit and loss' })
  const first = [await lines.nth(0).innerText(), await lines.nth(1).innerText()]

  await page.goto('/dashboard/v2')
  await settled()
  for (const [place, period] of ['Today', 'Overall'].entries()) {
    await hero.getByRole('button', { name: period }).click()
    const text = await hero.innerText()
    const result = Number(/[+-]?₹[\d,.]+/.exec(text)?.[0].replace(/[₹,+]/g, ''))
    // The first dashboard shortens amounts to thousands (K) or lakhs (L).
    const size = Math.abs(result)
    const [step, unit] = size >= 100_000 ? [100_000, 'L'] : [1000, 'K']
    const short = (Math.round((size * 100) / step) / 100).toFixed(2) + unit
    expect(first[place]).toContain(short)
    expect(first[place]).toContain(`${/(\d+) trades ·/.exec(text)?.[1]} tr`)
    expect(text).toContain(/[\d.]+%$/.exec(first[place]?.trim() ?? '')?.[0])
  }
})

test('stays dark on a light device, leads to each position and offers to close them', async ({ page, openAs }) => {
  await openAs('Trader', '/dashboard/v2')
  const chart = page.getByRole('img', { name: 'Cumulative P&L' })
  await chart.scrollIntoViewIfNeeded()
  await expect(chart.locator('canvas')).toBeVisible()
  await expect(page.getByRole('main')).toHaveCSS('background-color', 'rgb(14, 17, 22)')

  const positions = page.getByRole('region', { name: 'Open positions' }).getByRole('link', { name: /^Open .*₹/ })
  await expect(positions).toHaveCount(6)
  await positions.first().click()
  await expect(page).toHaveURL(/\/trades\/\d+$/)
  await page.goBack()
  await page.getByRole('button', { name: 'Close all' }).click()
  await expect(page.getByRole('dialog')).toContainText('Capital Invested')
})
