/*
 * Follows investors from the purchase of seats to the withdrawal of a payout, and checks that
 * money moves once when something goes wrong on the way. What the investor does goes through the
 * page; what staff or the market would do is done to the world of the local service by function
 * calls. Several tests hold back or drop requests in the browser, which lets the service finish
 * its work while the page doesn't learn of it. The counts of orders and withdrawals then tell
 * whether anything was done twice.
 */
import { deferred } from '../src/testing/deferred'
import { closePosition } from '../local-service/world/trading'
import { deployPlan, grantSeats, payOut, startTrading } from '../local-service/world/investments/life'
import { expect, personOf, test } from './fixtures'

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
  // The plan goes through its life in this order: its bots must exist before they can trade, and
  // their positions are closed before the profit is paid out.
  deployPlan(world, plan)
  startTrading(world, plan)
  // The world holds positions of other bots too, so the loop closes those of this plan and leaves
  // the rest alone.
  for (const position of world.positions.values())
    if (plan.bots.includes(position.bot)) closePosition(world, position, world.time())
  payOut(world, plan)

  await page.getByRole('link', { name: 'My Investments' }).click()
  await expect(page.getByText('2 seats · ₹5,001 invested')).toBeVisible()
  await page.getByRole('link', { name: /View Bot Details/ }).click()
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Bank Swing')
  // Goes back from the bot to the investments, where the link to the payouts is.
  await page.goBack()
  await page.getByRole('link', { name: 'Payouts' }).click()
  await page.getByRole('button', { name: 'Withdraw' }).click()
  await expect(page.getByRole('main').getByText('WITHDRAWN', { exact: true })).toBeVisible()
  await page.goto('/account/usage-rewards')
  await expect(page.getByRole('main')).toContainText('Bank Swing Pool')
})

// Each case gives the title, whether the answer to the withdrawal is lost, and what becomes of the
// list while it is away: 'hang' keeps the request waiting, 'fail' aborts it.
for (const [how, isLost, reloads] of [
  ['the list hangs', false, 'hang'],
  ['the list can’t be loaded anew', false, 'fail'],
  ['the answer and the list are lost, and the page is loaded again', true, 'fail'],
] as const) {
  test(`a payout is withdrawn once when ${how}`, async ({ page, openAs, service, problems }) => {
    const { world } = service
    const { id: userId } = personOf(service, 'Trader')
    await openAs('Trader', '/my-investments/payouts')
    const button = page.getByRole('button', { name: 'Withdraw' })
    // count() doesn't wait for anything, so the list has to be there before the buttons are
    // counted.
    await expect(button).not.toHaveCount(0)
    const pending = await button.count()
    // Counts the withdrawn payouts in the world rather than on the page, which may know nothing of
    // them yet.
    const isPaid = () => world.investments.payouts.filter((one) => one.userId === userId && one.withdrawnAt).length
    const paid = isPaid()

    let withdrawals = 0
    let isAway = true
    const back = deferred<void>()
    // The pattern is set after the first load, so that one is left alone. It matches the
    // withdrawal and the list, and the address of the page itself as well.
    await page.route('**/my-investments/payouts**', async (route) => {
      if (route.request().method() === 'POST') {
        withdrawals += 1
        // Lets the service carry out the withdrawal first; what follows concerns just the answer.
        // So a lost answer means a payout that is withdrawn although the page saw an error.
        await route.fetch()
        return isLost ? route.abort() : route.fulfill({ json: { success: true } })
      }
      if (!isAway) return route.fallback()
      if (reloads === 'fail') return route.abort()
      await back.promise
      return route.fallback()
    })
    await button.first().click()
    await expect.poll(isPaid).toBe(paid + 1)
    if (reloads === 'hang') await expect(button.first()).toBeDisabled()
    else {
      await expect(page.getByText('Your payouts could not be loaded')).toBeVisible()
      // The payout is already withdrawn, but the page still offers the button. This second click
      // must not send another POST, which the count at the end proves.
      await button.first().click()
      await expect(page.getByText(/could not be loaded. Try again/)).toBeVisible()
    }
    // Has to come before the reload, since the route would otherwise abort the page's own request
    // too.
    isAway = false
    back.resolve()
    if (isLost) await page.reload()
    else if (reloads === 'fail') await page.getByRole('button', { name: 'Refresh' }).click()
    // One payout fewer is left to withdraw: with 3 buttons at the start, 2 remain.
    await expect(button).toHaveCount(pending - 1)
    expect(withdrawals).toBe(1)
    problems.length = 0
  })
}

test('nobody is taken to the checkout of seats from another screen', async ({ page, openAs }) => {
  await openAs('New trader', '/investment-plans')
  await page.getByRole('link', { name: 'Bank Swing Pool' }).click()
  await page.getByRole('button', { name: 'Proceed to Checkout' }).click()
  let answer = () => {}
  // The executor runs at once, so answer already releases the promise when the route is set up.
  const isLeft = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/purchase', async (route) => {
    await isLeft
    return route.fallback()
  })
  // Starts to listen before the click, as a request sent earlier than that would be missed.
  const isSent = page.waitForRequest('**/purchase')
  await page.getByRole('button', { name: 'Confirm & Pay' }).click()
  await isSent
  // The user leaves while the purchase is sent but unanswered. Were the answer released first, the
  // checkout could open before the step back.
  await page.goBack()
  await expect(page).toHaveURL('/investment-plans')
  answer()
  await expect(page.getByText('You left before the checkout opened, so your seats are not paid.')).toBeVisible()
  await expect(page).toHaveURL('/investment-plans')
})

test('seats whose payment has yet to be confirmed are not paid for again without a question', async ({
  page,
  openAs,
  service,
}) => {
  const { world } = service
  const plan = world.investments.plans.find(({ name }) => name === 'Bank Swing Pool')
  if (!plan) throw new Error('There is no such plan')
  await openAs('New trader', `/investment-plans/${plan.id}`)
  const order = async () => {
    await page.getByRole('button', { name: 'Proceed to Checkout' }).click()
    await page.getByRole('button', { name: 'Confirm & Pay' }).click()
  }
  await page.getByRole('button', { name: 'One seat more' }).click()
  await order()
  await page.getByRole('link', { name: 'Pay through a bank that never confirms' }).click()
  const notice = page.getByRole('heading', { name: 'Have you paid for 2 seats?' })
  await expect(notice).toBeVisible()
  await expect(page.getByText('Purchase Successful')).toBeHidden()

  // Takes the number of orders now, as the array itself may grow; a cancelled question must leave
  // it unchanged.
  const { length } = world.investments.orders
  await order()
  const question = page.getByRole('dialog', { name: 'Pay once more?' })
  await expect(question).toContainText('If you have paid for 2 seats already')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('dialog', { name: 'Confirm Purchase' }).getByRole('button', { name: 'Cancel' }).click()
  expect(world.investments.orders).toHaveLength(length)

  // The question belongs to one plan, so another plan that isn't a draft must not show it.
  const other = world.investments.plans.find(({ id, status }) => id !== plan.id && status !== 'draft')
  await page.goto(`/investment-plans/${other?.id}`)
  await expect(page.getByRole('button', { name: 'Proceed to Checkout' })).toBeVisible()
  await expect(page.getByText('Have you paid')).toBeHidden()

  // Stands for the late confirmation: once the two seats are the investor's, the notice has
  // nothing left to ask.
  grantSeats(world, plan, personOf(service, 'New trader').id, 2)
  await page.goto(`/investment-plans/${plan.id}`)
  await expect(page.getByText('You now own 2 seats in this plan')).toBeVisible()
  await expect(notice).toBeHidden()
})

test('a user who steps back from the checkout of seats is asked once about the payment', async ({ page, openAs }) => {
  await openAs('New trader', '/investment-plans')
  await page.getByRole('link', { name: 'Bank Swing Pool' }).click()
  const order = async () => {
    await page.getByRole('button', { name: 'Proceed to Checkout' }).click()
    await page.getByRole('button', { name: 'Confirm & Pay' }).click()
  }
  await order()
  await expect(page.getByRole('heading', { name: /Bank Swing Pool, 1 seats/ })).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'I have not paid' }).click()
  await expect(page.getByText('Have you paid')).toBeHidden()
  // No second question may come up now. It would stand between this order and the checkout, and
  // the link to pay would not be found.
  await order()
  await page.getByRole('link', { name: 'Pay', exact: true }).click()
  await expect(page.getByText('You now own 1 seat in this plan')).toBeVisible()
})
