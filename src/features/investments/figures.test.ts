import { expect, it } from 'vitest'
import type { InvestmentPlan, InvestmentSeat } from '@/types/investment'
import { planGroups } from './mine/planGroups'
import { countSeats, seatAt } from './plan/seats'
import { exactTone, gain, payout, rateOf, seatsText } from './texts'

const plan: InvestmentPlan = {
  id: 4,
  name: 'Pool',
  status: 'deployed',
  is_paper: true,
  total_budget: 1_000,
  seat_cost: 100,
  total_seats: 10,
  filled_seats: 6,
}
const seat: InvestmentSeat = {
  id: 1,
  user_id: 11,
  investment_plan_id: 4,
  seat_count: 3,
  amount_paid: '300',
  status: 'refunded',
  is_paper: true,
  created_at: '',
}

it('adds up the seats of a plan, and lists each of its bots once', () => {
  const bot = { id: 7, name: 'Runner', status: true }
  const entry = { id: 1, bot_id: 7, bot_batch_index: 0 }
  const plan_bots = [{ ...entry, bot }, { ...entry, bot }, entry]
  const seats = [
    { ...seat, investment_plan: { ...plan, plan_bots } },
    { ...seat, investment_plan_id: 5 },
    // Numbers may come as texts.
    { ...seat, ...JSON.parse('{ "seat_count": "2" }'), amount_paid: 200, status: 'active' },
  ]
  const [pool, unknown] = planGroups(seats, { 4: { total_pnl: -5, pending_payouts: 9 } })
  expect(pool).toMatchObject({ name: 'Pool', seats: 5, invested: 500, refunded: 300, pnl: -5, pendingPayouts: 9 })
  expect(pool?.bots).toEqual([{ id: 7, name: 'Runner', isOn: true, isLive: false }])
  expect(unknown).toMatchObject({ name: 'Plan #5', status: 'unknown', isPaper: false, pnl: 0, bots: [] })
})

it.each([
  [{ pending_seats_count: 3 }, 1, 1],
  [{ pending_seats_count: 9 }, 0, 0],
  [{ total_seats: 106 }, 100, 30],
])('counts the available seats of a plan with %j', (given, available, most) => {
  expect(countSeats({ ...plan, ...given }, null)).toMatchObject({ available, most })
})

it("does not count refunded seats as the user's own", () => {
  expect(countSeats({ ...plan, filled_seats: 0 }, seat).own).toBe(0)
  expect(countSeats(plan, { ...seat, status: 'pending' }).own).toBe(3)
})

it("draws the user's own seats as the last of the filled ones", () => {
  const kinds = [3, 4, 5, 6].map((number) => seatAt(number, { filled: 5, own: 2 }).kind)
  expect(kinds).toEqual(['filled', 'own', 'own', 'available'])
})

it('counts seats in words that fit the number', () => {
  expect([0, 1, 2].map(seatsText)).toEqual(['0 seats', '1 seat', '2 seats'])
})

it('writes a loss without a sign, but its rate with one', () => {
  expect(gain(-250.4)).toBe('₹250')
  expect(gain(0)).toBe('+₹0')
  expect(rateOf(-250, 5_000)).toBe('-5.0%')
  expect(rateOf(5, 0)).toBe('0%')
})

it('gives no colour to an amount that is written as 0', () => {
  expect([-0.004, -0.3, '1,200.50'].map(exactTone)).toEqual(['neutral', 'loss', 'profit'])
  expect(gain(-0.3)).toBe('+₹0')
  expect(payout(-0.3)).toEqual({ value: '₹0' })
  expect(payout(-0.6)).toEqual({ value: '₹1 loss', tone: 'loss' })
})
