import type { Call } from '../http/context'
import { dayNumber } from '../world/calendar'
import { toUserRow, type UserRow } from '../world/userRecord'
import type { World } from '../world/world'
import { pageOf, selected, type ListRules } from './lists'

const has = (count: number, value: string) => count > 0 === (value === 'has')

const winRate = ({ figures: { trades } }: UserRow) => (trades.total ? (trades.profit / trades.total) * 100 : 0)

function isBetween(rate: number, bounds: string): boolean {
  const [from = 0, to = from] = bounds.split('-').map(Number)
  return Math.round(rate) >= from && Math.round(rate) <= to
}

const rulesIn = (world: World): ListRules<UserRow> => ({
  searched: ({ user: { id, name, email, telegram_id } }) => [id, name, email, telegram_id],
  filters: {
    role: ({ user: { role } }, value) => String(role) === value,
    planId: ({ user: { subscription } }, value) => String(subscription?.plan?.id) === value,
    planType: ({ user: { subscription } }, value) => Number(subscription?.plan?.cost ?? 0) > 0 === (value === 'paid'),
    locked: ({ user: { locked } }, value) => String(locked) === value,
    inactiveForWeek: ({ user: { inactiveForWeek } }, value) => String(inactiveForWeek) === value,
    pnlFilter: ({ figures }, value) => ['loss', 'neutral', 'profit'][Math.sign(figures.trades.pnl) + 1] === value,
    onboarding: ({ figures }, value) => String(figures.steps) === value,
    activeBots: ({ figures }, value) => has(figures.bots.active, value),
    liveBots: ({ figures }, value) => has(figures.bots.live, value),
    hasTrades: ({ figures }, value) => has(figures.trades.total, value),
    liveTrades: ({ figures }, value) => has(figures.trades.live, value),
    todayTrades: ({ figures }, value) => has(figures.trades.today, value),
    activeUser: ({ user: { inactiveForWeek } }, value) => !inactiveForWeek === (value === 'has'),
    activeToday: ({ user: { last_login_at } }, value) =>
      (dayNumber(Date.parse(last_login_at ?? '')) === dayNumber(world.now())) === (value === 'has'),
    winRate: (user, value) => isBetween(winRate(user), value),
    scope: ({ figures }, value) => value !== 'relevant' || figures.bots.total > 0,
  },
  orders: {
    id: ({ user }) => user.id,
    name: ({ user }) => user.name ?? '',
    created_at: ({ user: { created_at } }) => created_at ?? '',
    onboardingProgress: ({ figures }) => figures.steps,
    totalTrades: ({ figures }) => figures.trades.total,
    totalPnL: ({ figures }) => figures.trades.pnl,
    activeBots: ({ figures }) => figures.bots.active,
    winRate,
  },
})

/** Everybody; without an order those come first who have bots and trades of their own. */
export function userList({ world, args }: Call) {
  const everybody = [...world.people, ...world.crowd()].map((person) => toUserRow(world, person))
  const { data, meta } = pageOf(selected(everybody, args, rulesIn(world)), args, 1_000)
  return { data: data.map(({ user }) => user), meta }
}
