/*
 * Plays the staff's side of investments: plans are created, published, deployed, paid out and
 * cancelled, and accounts are added. The tests act through the page, and look into the world of
 * the local service for what the page doesn't show. In one place they also change that world,
 * closing positions between the deployment and the payouts. The steps of a test build on each
 * other and can't be reordered.
 */
import type { Page } from '@playwright/test'
import { closePosition } from '../local-service/world/trading'
import { expect, test } from './fixtures'

const rowOf = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name })

/**
 * Opens the menu in the plan's row, picks the action and confirms it. The question is checked
 * before OK is clicked, so a wrong menu item fails here and changes nothing. Waiting until the
 * dialog is gone keeps a following step from finding the old one.
 */
async function choose(page: Page, plan: string, action: string, question: string): Promise<void> {
  await rowOf(page, plan).getByRole('button', { name: 'More' }).click()
  await page.getByRole('menuitem', { name: action }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText(question)
  await dialog.getByRole('button', { name: 'OK' }).click()
  await expect(dialog).toHaveCount(0)
}

test('staff create a plan and take it through its life, and refund another', async ({ page, openAs, service }) => {
  // Looks the plan up at each call, so that a later check sees the plan as it is in the world by
  // then.
  const planOf = (name: string) => service.world.investments.plans.find((plan) => plan.name === name)
  await openAs('Administrator', '/admin/investment-plans')
  await page.getByRole('link', { name: 'NEW' }).click()
  const create = page.getByRole('button', { name: 'Create Plan' })
  await expect(create).toBeDisabled()
  await page.getByLabel('Plan Name *').fill('Evening Pool')
  await page.getByLabel('Seat Count *').fill('8')
  // The cost of a seat follows from the count just entered: 8 seats of ₹3,750 make ₹30,000 for the
  // plan.
  await expect(page.getByText('₹3,750')).toBeVisible()
  await page.getByLabel('Admin Account *').click()
  await page.getByRole('option', { name: 'Main pool account' }).click()
  await page.getByLabel('Bot Name *').fill('Evening Runner')
  await create.click()
  await expect(page.getByText('Plan created successfully')).toBeVisible()

  const row = rowOf(page, 'Evening Pool')
  await expect(row).toContainText('draft')
  await choose(page, 'Evening Pool', 'Publish', 'make it available for seat purchases?')
  await expect(row).toContainText('open')
  await row.getByRole('link', { name: 'Evening Pool' }).click()
  await page.getByRole('button', { name: 'Deploy (Auto Fill)' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Deployed Bots (1)')).toBeVisible()
  const { world } = service
  // The positions of the plan's bots are closed in the world directly, at its present time, so
  // that the payouts start from finished trades.
  for (const position of planOf('Evening Pool')?.bots.flatMap((bot) => world.positionsOfBot(bot)) ?? []) {
    closePosition(world, position, world.time())
  }
  await page.getByRole('button', { name: 'Initiate Payouts' }).click()
  await expect(page.getByText('Shared P&L (1)')).toBeVisible()
  expect(planOf('Evening Pool')).toMatchObject({ status: 'deployed', seatCost: 3_750, totalSeats: 8 })

  await page.getByRole('link', { name: 'Back' }).click()
  await choose(page, 'Bank Swing Pool', 'Cancel', 'This will refund all seat purchasers.')
  await expect(rowOf(page, 'Bank Swing Pool')).toContainText('cancelled')
  const refunded = service.world.investments.seats.filter(({ planId }) => planId === planOf('Bank Swing Pool')?.id)
  expect(refunded.map(({ status }) => status)).toEqual(refunded.map(() => 'refunded'))
})

test('a half-filled account form is still there after going elsewhere', async ({ page, openAs, service }) => {
  await openAs('Administrator', '/admin/investment-accounts')
  const open = page.getByRole('button', { name: 'NEW' })
  const dialog = page.getByRole('dialog')
  await open.click()
  await dialog.getByLabel('Account Label').fill('Evening account')
  // Goes by a full page load rather than a link, so the half-filled form has to survive outside
  // the page's memory.
  await page.goto('/admin/investment-plans')
  await page.goBack()
  await open.click()
  await expect(dialog.getByText('What you had written here is back.')).toBeVisible()
  await dialog.getByRole('button', { name: 'Create' }).click()
  await expect(page.getByRole('heading', { name: 'Evening account' })).toBeVisible()

  // The form for the next account begins with the values of the last one.
  await open.click()
  await expect(dialog.getByLabel('Account Label')).toHaveValue('Evening account')
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toHaveCount(0)
  // The form was open a second time with the same label, but cancelled, so there must be one
  // account and not two.
  expect(service.world.investments.accounts.filter(({ label }) => label === 'Evening account')).toHaveLength(1)
})
