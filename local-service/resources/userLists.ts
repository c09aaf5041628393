import type { Call } from '../http/context'
import { dayNumber } from '../world/calendar'
import { resultOf } from '../world/figures'
import { isInactive, toUserRecord, toUserRow, type UserRow } from '../world/userRecord'
import type { World } from '../world/world'
import { pageOf, selected, type ListRules } from './lists'

/** Whether a count passes a filter that asks for users who have something ("has") or have nothing. */
const has = (count: number, value: string) => (value === 'has' ? count > 0 : count === 0)

const winRate = ({ figures: { trades } }: UserRow) => (trades.total ? (trades.profit / trades.total) * 100 : 0)

function isBetween(rate: number, bounds: string): boolean {
  const [from = 0, to = from] = bounds.split('-').map(Number)
  return Math.round(rate) >= from && Math.round(rate) <= to
}

const rulesIn = (world: World): ListRules<UserRow> => ({
  searched: ({ person: { id, name, email, telegram_id } }) => [id, name, email, telegram_id],
  filters: {
    role: ({ person: { role } }, value) => String(role) === value,
    planId: ({ person: { plan } }, value) => String(plan?.id) === value,
    planType: ({ person: { plan } }, value) => (plan?.cost ?? 0) > 0 === (value === 'paid'),
    locked: ({ person: { locked } }, value) => String(locked) === value,
    inactiveForWeek: ({ person }, value) => String(isInactive(person, world.now())) === value,
    pnlFilter: ({ figures }, value) => resultOf(figures.trades.pnl, 'neutral') === value,
    // The staff's list divides the way through onboarding into eighths.
    onboarding: ({ progress }, value) => String(Math.round(progress / 12.5)) === value,
    activeBots: ({ figures }, value) => has(figures.bots.active, value),
    liveBots: ({ figures }, value) => has(figures.bots.live, value),
    hasTrades: ({ figures }, value) => has(figures.trades.total, value),
    liveTrades: ({ figures }, value) => has(figures.trades.live, value),
    todayTrades: ({ figures }, value) => has(figures.trades.today, value),
    activeUser: ({ person }, value) => isInactive(person, world.now()) !== (value === 'has'),
    activeToday: ({ person: { last_login_at } }, value) =>
      (dayNumber(Date.parse(last_login_at ?? '')) === dayNumber(world.now())) === (value === 'has'),
    winRate: (user, value) => isBetween(winRate(user), value),
    scope: ({ figures }, value) => value !== 'relevant' || figures.bots.total > 0,
  },
  orders: {
    id: ({ person }) => person.id,
    name: ({ person }) => person.name,
    created_at: ({ person }) => person.created_at,
    onboardingProgress: ({ progress }) => progress,
    totalTrades: ({ figures }) => figures.trades.total,
    totalPnL: ({ figures }) => figures.trades.pnl,
    activeBots: ({ figures }) => figures.bots.active,
    winRate,
  },
})

/** Lists all users. Without an order, those with bots and trades of their own come first. */
export function userList({ world, args }: Call) {
  const everybody = [...world.people, ...world.crowd()].map((person) => toUserRow(world, person))
  const { data, meta } = pageOf(selected(everybody, args, rulesIn(world)), args, 1_000)
  return { data: data.map((row) => toUserRecord(world, row)), meta }
}
