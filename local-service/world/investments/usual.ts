import type { InvestmentBotConfig } from '@/types/investment'
import { createBrokerAccount, SESSION } from '../brokerAccounts'
import { dayNumber, previousTradingDay, sessionEnd, sessionStart, tradingDaysUpTo, weekday } from '../calendar'
import { accountId, createPerson, ROLE } from '../people'
import { planOf } from '../plans'
import { between, chance } from '../random'
import { pastTrades } from '../tradePlans'
import { holdPosition } from '../trading'
import type { World } from '../world'
import { addPlan, cancelPlan, deployPlan, grantSeats, payOut, withdraw } from './life'
import type { InvestmentAccount, PlanRecord } from './records'

const TRADER = accountId('Trader')
const ADMIN = accountId('Administrator')
const ENTERPRISE = accountId('Enterprise trader')
const DESK = 3
const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/** How many trades each bot makes in a day. */
const PER_DAY = 2

interface UsualPlan extends Pick<PlanRecord, 'name' | 'description' | 'isPaper' | 'seatCost' | 'totalSeats'> {
  status: PlanRecord['status']
  maxSeatsPerBot?: number
  /** Whole weeks since the plan was deployed. */
  weeks?: number
  /** The number of seats, by the holder's user id. */
  seats: Record<number, number>
  bot: InvestmentBotConfig
}

const USUAL: readonly UsualPlan[] = [
  {
    name: 'Two Index Pool',
    description: 'Two bots on the largest indices, each for half of the seats.',
    status: 'deployed',
    isPaper: false,
    seatCost: 5_000,
    totalSeats: 24,
    maxSeatsPerBot: 12,
    weeks: 3,
    seats: { [TRADER]: 3, [ENTERPRISE]: 5, 21: 4, 22: 6, 24: 2 },
    bot: { name: 'Pool Runner', enableMarkets: 'nifty_50,bank_nifty', allowedLot: 2, maxBudgetPerScript: 15_000 },
  },
  {
    name: 'Sensex on Paper',
    description: 'The same rules as our live plans, without money.',
    status: 'deployed',
    isPaper: true,
    seatCost: 2_500,
    totalSeats: 12,
    weeks: 2,
    seats: { [TRADER]: 2, 23: 4, 25: 5 },
    bot: { name: 'Paper Sensex', enableMarkets: 'sensex', allowedLot: 1, maxBudgetPerScript: 10_000 },
  },
  {
    name: 'Quiet Financials',
    description: 'Did not find enough buyers.',
    status: 'cancelled',
    isPaper: false,
    seatCost: 10_000,
    totalSeats: 10,
    seats: { [TRADER]: 1, 26: 1 },
    bot: { name: 'Quiet Financials', enableMarkets: 'nifty_fin_service', allowedLot: 1, maxBudgetPerScript: 20_000 },
  },
  {
    name: 'First Steps',
    description: 'For those who want to see how a pool works before they put money into one.',
    status: 'open',
    isPaper: true,
    seatCost: 5_000,
    totalSeats: 20,
    seats: { 21: 3, 27: 4 },
    bot: { name: 'First Steps', enableMarkets: 'nifty_50', allowedLot: 1, maxBudgetPerScript: 5_000 },
  },
  {
    name: 'Bank Swing Pool',
    description: 'Follows the bank index through the day and closes everything before the market does.',
    status: 'open',
    isPaper: false,
    seatCost: 2_500.5,
    totalSeats: 40,
    maxSeatsPerBot: 20,
    seats: { [ENTERPRISE]: 4, 22: 9, 28: 4 },
    bot: { name: 'Bank Swing', enableMarkets: 'bank_nifty', allowedLot: 2, maxBudgetPerScript: 15_000 },
  },
  {
    name: 'Thousand Seats',
    description: 'Small seats for many.',
    status: 'open',
    isPaper: false,
    seatCost: 500,
    totalSeats: 5_000,
    maxSeatsPerBot: 500,
    seats: { 21: 420, 23: 380, 24: 610, 25: 75, 26: 355 },
    bot: { name: 'Thousand Seats', enableMarkets: 'nifty_50,sensex', allowedLot: 3, maxBudgetPerScript: 25_000 },
  },
  {
    name: 'Midcap Trial',
    description: '',
    status: 'draft',
    isPaper: true,
    seatCost: 1_000,
    totalSeats: 30,
    seats: {},
    bot: { name: 'Midcap Trial', enableMarkets: 'nifty_mid_select', allowedLot: 1, maxBudgetPerScript: 5_000 },
  },
]

export function addInvestments(world: World, historyDays: number): void {
  const [main] = addAccounts(world)
  for (const { status, weeks = 0, seats, bot: botConfig, ...given } of USUAL) {
    const plan = addPlan(world, {
      ...given,
      status: 'open',
      creatorId: ADMIN,
      account: main,
      botConfig,
      createdAt: world.now() - (weeks * 7 + 12) * DAY,
    })
    for (const [userId, count] of Object.entries(seats)) grantSeats(world, plan, Number(userId), count)
    for (const seat of world.investments.seats) if (seat.planId === plan.id) seat.createdAt = plan.createdAt + 2 * DAY
    if (status === 'draft') plan.status = status
    if (status === 'cancelled') cancelPlan(world, plan)
    if (status === 'deployed') trade(world, plan, Math.min(historyDays, weeks * 5))
  }
}

function addAccounts(world: World): [main: InvestmentAccount, spare: InvestmentAccount] {
  world.people.push(
    createPerson({
      id: DESK,
      name: 'Investment Desk',
      email: 'investments@orvixbot.example',
      password: '',
      role: ROLE.operations,
      plan: planOf(world, 4),
    }),
  )
  const add = (label: string, isActive: boolean) => addAccount(world, { label, demateName: label, isActive })
  return [add('Main pool account', true), add('Spare pool account', false)]
}

export function addAccount(
  world: World,
  given: Pick<InvestmentAccount, 'label' | 'demateName'> & Partial<InvestmentAccount>,
): InvestmentAccount {
  const broker = createBrokerAccount({
    id: world.nextId(),
    userId: DESK,
    name: given.demateName,
    sessionUntil: world.now() + SESSION,
  })
  world.brokerAccounts.push(broker)
  const account = { isActive: true, createdAt: world.now(), ...given, id: world.nextId(), brokerAccountId: broker.id }
  world.investments.accounts.push(account)
  return account
}

/** Lets a plan trade for `count` days up to yesterday, and pays out at the end of each week. */
function trade(world: World, plan: PlanRecord, count: number): void {
  const today = dayNumber(world.time())
  const days = count > 0 ? tradingDaysUpTo(previousTradingDay(today), count) : []
  deployPlan(world, plan, { at: sessionStart(days[0] ?? today) })
  for (const day of days) {
    for (const bot of plan.bots) {
      const openings = Array.from({ length: PER_DAY }, (_, place) => {
        const minutes = Math.round(between(chance(world.seed, day, bot.id, place), 1, 320))
        return sessionStart(day) + minutes * MINUTE
      })
      for (const position of pastTrades(world, bot, openings)) holdPosition(world, position)
    }
    if (weekday(day) === 5) payOut(world, plan, sessionEnd(day))
  }
  const { payouts } = world.investments
  const latest = Math.max(...payouts.filter(({ planId }) => planId === plan.id).map(({ to }) => to))
  for (const payout of payouts) {
    if (payout.planId !== plan.id || payout.to === latest) continue
    withdraw(world, payout)
    payout.withdrawnAt = sessionEnd(payout.to) + 2 * DAY
  }
}
