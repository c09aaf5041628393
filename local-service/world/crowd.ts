import { createPerson, ROLE, type Person } from './people'
import { planOf } from './plans'
import { between, chance, pick } from './random'
import type { World } from './world'

const SIZE = 5_000
const FIRST_ID = 100_001
const NEWCOMERS = 50
/** One in seven of the latest users still waits for approval. */
const isWaiting = (place: number) => place >= SIZE - 200 && place % 7 === 0
const DAY = 86_400_000

const FIRST_NAMES =
  'Aarav Aditi Amit Asha Deepak Divya Farhan Gauri Harish Isha Jatin Kavya Lakshmi Manoj Neha Om Pooja Rahul Sana Tarun Uma Varun Yash Zoya'
const LAST_NAMES =
  'Agarwal Bhat Chopra Das Gupta Iyer Jain Kapoor Khan Malhotra Mehta Mishra Nair Patel Pillai Rao Reddy Shah Sharma Singh Verma Yadav'
const COUNTRIES = ['India', 'India', 'India', 'India', 'India', 'India', 'IN', 'UAE', 'Singapore', 'United Kingdom']

/** Ids of plans to draw from, for users who trade and for all others: repeated ones are drawn more often. */
const TRADERS_PLANS = [1, 2, 2, 3]
const IDLE_PLANS = [1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 2, 3]

export const isOfCrowd = (id: number) => id >= FIRST_ID && id < FIRST_ID + SIZE

/**
 * How many days ago a user joined, by the place counted from the latest user. Some weeks bring more users than others.
 */
const joinedAgo = (place: number) => place * (728 / SIZE) + 1 - Math.cos(place / 13)

/** Most of the crowd have connected a broker. Many of these try it out at first, and few go on trading. */
export const hasBroker = (seed: number, id: number) => chance(seed, id, 100) < 0.6
export const isTrader = (seed: number, id: number) =>
  chance(seed, id, 100) < (id > FIRST_ID + SIZE - NEWCOMERS ? 0.45 : 0.025)

/** Makes thousands of users whom only the staff's lists show. All of them joined within the last two years. */
export function createCrowd(world: World): Person[] {
  const { seed } = world
  const now = world.now()
  const firsts = FIRST_NAMES.split(' ')
  const lasts = LAST_NAMES.split(' ')
  return Array.from({ length: SIZE }, (_, place) => {
    const id = FIRST_ID + place
    const draw = (what: number) => chance(seed, id, what)
    const trades = isTrader(seed, id)
    const first = pick(draw(0), firsts)
    const last = pick(draw(1), lasts)
    const createdAt = now - joinedAgo(SIZE - place) * DAY
    const channel = pick(draw(2), ['email', 'email', 'google', 'telegram'] as const)
    return createPerson({
      id,
      name: `${first} ${last}`,
      email: `${first}.${last}.${place + 1}@orvixbot.example`.toLowerCase(),
      password: '',
      role: draw(3) < 0.004 ? pick(draw(4), [ROLE.support, ROLE.operations, ROLE.developer]) : ROLE.user,
      plan: planOf(world, pick(draw(5), trades ? TRADERS_PLANS : IDLE_PLANS)),
      channel,
      telegram_id: channel === 'telegram' ? 500_000_000 + id : null,
      google_id: channel === 'google' ? `1070${id}` : null,
      country: pick(draw(6), COUNTRIES),
      locked: draw(7) < 0.02 && !trades,
      is_beta: draw(8) < 0.05,
      approval: isWaiting(place) ? 'pending' : 'approved',
      created_at: new Date(createdAt).toISOString(),
      last_login_at: new Date(
        between(draw(9) ** 0.3, trades ? Math.max(createdAt, now - 6 * DAY) : createdAt, now),
      ).toISOString(),
    })
  })
}
