/*
 * Takes one new customer through the client in a single test, from signing up to logging out. Each
 * step relies on what the former ones left behind: the account, the paper bot, the plan, the
 * broker and the closed trade. The page does what the customer does, while the world of the local
 * service plays the rest, such as the passing of time, the opening of a trade and the support
 * team's reply. The person found after the sign-up ties the two together, since later steps look
 * up bots, positions and conversations by that id.
 */
import type { Page } from '@playwright/test'
import { addMessage, SUPPORT_TEAM } from '../local-service/world/support'
import { pnlAt } from '../local-service/world/positions'
import { openPosition } from '../local-service/world/trading'
import { expect, test } from './fixtures'

// Asks the page for less motion, so that clicks need not wait for as many animations.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

/** Skips the tour with which each screen introduces itself to a newcomer. */
const skipTour = (page: Page) => page.getByRole('button', { name: 'Skip', exact: true }).click()

/**
 * Fills in the name and goes through the form with the values it offers, which takes two times
 * Continue. The choice between paper and live trading has to be made before the call. The heading
 * with the bot's name shows that it was created.
 */
async function createBot(page: Page, name: string): Promise<void> {
  await page.getByLabel('Bot name').fill(name)
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Create Bot' }).click()
  await expect(page.getByRole('heading', { name })).toBeVisible()
}

test('a new customer goes the whole way: from signing up to a live trade, its report, a question and out', async ({
  page,
  service: { world },
}) => {
  // Triples the time limit, as the whole journey counts as one test.
  test.slow()
  // A locator is resolved anew at each use, so this one holds for all the screens to come.
  const menu = page.getByRole('navigation', { name: 'Pages' })

  await test.step('signs up', async () => {
    await page.goto('/signup')
    await page.getByLabel('Name').fill('Asha Pillai')
    await page.getByLabel('Email').fill('asha@pillai.me')
    await page.getByLabel('Password', { exact: true }).fill('monsoon-26')
    await page.getByLabel('Confirm Password').fill('monsoon-26')
    await page.keyboard.press('Enter')
    await expect(page).toHaveURL('/dashboard')
    await skipTour(page)
  })
  // Looked up once the dashboard is reached, because the account doesn't exist in the world before
  // that.
  const person = world.people.find(({ email }) => email === 'asha@pillai.me')
  if (!person) throw new Error('Nobody has signed up')

  await test.step('takes the first steps, up to a bot that trades on paper', async () => {
    await page.getByRole('button', { name: 'Complete' }).click()
    await page.getByRole('switch', { name: /Upstox/ }).click()
    await page.getByRole('button', { name: 'Save & Continue (1)' }).click()
    await skipTour(page)
    await page.getByRole('button', { name: 'ACTIVATE' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    await expect(page.getByText('Bot activated successfully')).toBeVisible()
    expect(world.botsOf(person.id)).toMatchObject([{ name: 'Paper Trading Bot', status: true, isLive: false }])
  })

  await test.step('buys a plan', async () => {
    await menu.getByRole('link', { name: 'Plan & Upgrade' }).click()
    await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
    await page.getByRole('button', { name: 'instant verification' }).click()
    await page.getByRole('link', { name: 'Pay', exact: true }).click()
    await expect(page.getByText('Payment verified. Your plan is active.')).toBeVisible()
    await expect(menu.getByRole('link', { name: 'Plan & Upgrade' })).toContainText('Pro')
  })

  await test.step('connects a broker', async () => {
    await menu.getByRole('button', { name: 'Account' }).click()
    await menu.getByRole('link', { name: 'Demate Accounts' }).click()
    await page.getByRole('button', { name: 'Connect Broker Account' }).click()
    const dialog = page.getByRole('dialog')
    await dialog.getByLabel('API Key *').fill('my-api-key-1')
    await dialog.getByLabel('API Secret *').fill('my-secret-1')
    await dialog.getByRole('button', { name: 'Connect Upstox' }).click()
    await page.getByRole('link', { name: 'Allow' }).click()
    await expect(page.getByText('Account authorised successfully')).toBeVisible()
  })

  await test.step('trades live, once the day of waiting is over', async () => {
    // Ends the waiting period by moving its end to the present, rather than letting a day pass.
    // The page is loaded after that, so that it starts from the new value.
    person.coolingOffUntil = world.now()
    await page.goto('/bots/create')
    await skipTour(page)
    await page.getByText('Live trading', { exact: true }).click()
    await createBot(page, 'For Real')
    await skipTour(page)
    // The paper bot from the first steps belongs to this person too, so the check makes sure that
    // the bot taken here is the live one.
    const [bot] = world.botsOf(person.id)
    if (!bot?.isLive) throw new Error('The bot does not trade live')
    await menu.getByRole('link', { name: 'Open Trades' }).click()
    await expect(page.getByRole('heading', { name: /^Open Trades/ })).toBeVisible()
    // Opened while the list is already on screen, so the row has to appear without a reload.
    openPosition(world, bot, world.time(), [])
    const trade = page.getByRole('row').filter({ hasText: 'For Real' })
    await expect(trade).toContainText('LIVE')
    await trade.getByRole('button', { name: /Close/ }).click()
    const dialog = page.getByRole('dialog')
    // The dialog asks for a sum before it closes a live trade. From "7 + 5 =" the pattern takes 7
    // and 5, and 12 is entered. Without a match the answer would be NaN.
    const [, one, other] = /(\d+) \+ (\d+) =/.exec(await dialog.innerText()) ?? []
    await dialog.getByLabel('Answer').fill(String(Number(one) + Number(other)))
    await dialog.getByRole('button', { name: 'Close Trade' }).click()
    await expect(trade).toHaveCount(0)
  })

  await test.step('reads the report of the day', async () => {
    await menu.getByRole('button', { name: 'Reports' }).click()
    await menu.getByRole('link', { name: 'Daily P&L' }).click()
    const [trade] = world.positionsOf(person.id)
    // The sign is left out, so the row is found after a gain as well as a loss. If there is no
    // position, NaN matches no amount and the step fails.
    const pnl = trade ? Math.abs(pnlAt(trade, world.prices, world.time())) : NaN
    // Groups digits the Indian way, as in 1,23,456.70, and keeps two decimals, to match the text
    // in the report.
    const amount = pnl.toLocaleString('en-IN', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
    await expect(page.getByRole('row').filter({ hasText: amount })).toBeVisible()
  })

  await test.step('asks the support team, and is answered', async () => {
    await page.getByRole('button', { name: 'Chat' }).click()
    await page.getByRole('button', { name: /^Trading hours/ }).click()
    const messages = page.getByRole('log', { name: 'Messages' })
    await expect(messages.getByRole('article')).toContainText('What are the trading hours?')
    // The message is shown before the service has it. Once nothing is marked as being sent, the
    // conversation can be looked up in the world.
    await expect(messages.getByText('Sending…')).toHaveCount(0)
    const talk = world.conversations.find(({ userId }) => userId === person.id)
    if (!talk) throw new Error('The question has not arrived')
    addMessage(world, talk, SUPPORT_TEAM, { message: 'From 9:15 am on, on **trading days**.' })
    // An exact match needs an element with just these two words, so the asterisks must have become
    // markup of their own.
    await expect(messages.getByText('trading days', { exact: true })).toBeVisible()
  })

  await test.step('signs out', async () => {
    await page.getByRole('button', { name: 'Log out' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    await expect(page).toHaveURL('/login')
    await expect(page.getByText('Asha Pillai')).toHaveCount(0)
  })
})
