import { closePosition } from '../local-service/world/trading'
import { deployPlan, payOut, startTrading } from '../local-service/world/investments/life'
import { expect, test } from './fixtures'

test('an investor pays for two seats, follows the plan and its bot, and withdraws the payout', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('New trader', '/investment-plans')
  await page.getByRole('link', { name: 'Bank Swing Pool' }).click()
  await page.getByRole('button', { name: 'One seat more' }).click()
  await page.getByRole('button', { name: 'Proceed to Checkout' }).click()
  const dialog = page.getByRole('dialog', { name: 'Confirm Purchase' })
  await expect(dialog).toContainText('Only invest what you can afford to lose.')
  await expect(dialog).toContainText('₹5,001')
  await dialog.getByRole('button', { name: 'Confirm & Pay' }).click()
  await page.getByRole('link', { name: 'Pay', exact: true }).click()
  await expect(page.getByText('You now own 2 seats in this plan')).toBeVisible()
  await expect(page).toHaveURL(/investment-plans\/\d+$/)
  await expect(page.getByRole('button', { name: '#18 Your seat' })).toBeVisible()

  const { world } = service
  const plan = world.investments.plans.find(({ name }) => name === 'Bank Swing Pool')
  if (!plan) throw new Error('There is no such plan')
  deployPlan(world, plan)
  startTrading(world, plan)
  for (const position of world.positions.values())
    if (plan.bots.includes(position.bot)) closePosition(world, position, world.time())
  payOut(world, plan)

  await page.getByRole('link', { name: 'My Investments' }).click()
  await expect(page.getByText('2 seats · ₹5,001 invested')).toBeVisible()
  await page.getByRole('link', { name: /View Bot Details/ }).click()
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Bank Swing')
  await page.goBack()
  await page.getByRole('link', { name: 'Payouts' }).click()
  await page.getByRole('button', { name: 'Withdraw' }).click()
  await expect(page.getByRole('main').getByText('WITHDRAWN', { exact: true })).toBeVisible()
  await page.goto('/account/usage-rewards')
  await expect(page.getByRole('main')).toContainText('Bank Swing Pool')
})
