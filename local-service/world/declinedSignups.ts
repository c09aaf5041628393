import type { DeclinedSignup } from '@/types/platform'
import { dayNumber } from './calendar'
import { chance, pick } from './random'
import type { World } from './world'

const DAY = 86_400_000
const KEPT_FOR = 60
const PER_DAY = 4

const PLACES = [
  ['Russia', 'Moscow'],
  ['Russia', 'Kazan'],
  ['Vietnam', 'Hanoi'],
  ['Indonesia', 'Jakarta'],
  ['Nigeria', 'Lagos'],
  ['China', 'Shenzhen'],
  ['Brazil', 'Recife'],
  ['Ukraine', 'Odesa'],
  ['Iran', null],
  [null, null],
] as const

/** Sign-ups that were declined lately, latest first: by machines, or with throw-away addresses. */
export function declinedSignups(world: World): DeclinedSignup[] {
  const now = world.now()
  const today = dayNumber(now)
  const first = (today - KEPT_FOR + 1) * PER_DAY
  return Array.from({ length: KEPT_FOR * PER_DAY }, (_, place) => first + place)
    .filter((id) => chance(world.seed, id, 1) < 0.6)
    .map((id) => {
      const draw = (what: number) => chance(world.seed, id, what)
      const [country, city] = pick(draw(2), PLACES)
      const name = `user${Math.floor(draw(3) * 90_000 + 10_000)}`
      return {
        id,
        name: draw(4) < 0.2 ? null : name,
        email: `${name}@throwaway.example`,
        source: pick(draw(5), ['email', 'email', 'google', 'telegram']),
        ip_address: `203.0.113.${Math.floor(draw(6) * 254) + 1}`,
        city,
        country,
        // Spread over the Indian day, which begins at half past six in the evening of UTC.
        created_at: new Date((id / PER_DAY) * DAY - 5.5 * 3_600_000).toISOString(),
      }
    })
    .filter(({ created_at }) => Date.parse(created_at) <= now)
    .reverse()
}
