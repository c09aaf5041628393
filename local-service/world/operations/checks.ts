import { between, chance } from '../random'
import type { World } from '../world'
import { isOnline, SERVICES, type Service } from './services'

const EVERY = 5 * 60_000

/** One check of a service. */
export interface Check {
  id: number
  service: Service
  at: number
  isUp: boolean
  /** Null for the first check. */
  wasUp: boolean | null
  /** Seconds since the service last reported. */
  latency: number
}

/**
 * The checks of a service, oldest first. It is checked every few minutes, and whenever one of its programs is started
 * or stopped.
 */
export function checksOf(world: World, service: Service, from: number): Check[] {
  const now = world.now()
  const changes = world.operations.programs
    .filter(({ duty }) => service.duties.includes(duty))
    .flatMap(({ spells }) => spells.map((spell) => spell.from))
    .filter((at) => at >= from && at <= now)
  const first = Math.ceil(from / EVERY)
  const usual = Array.from({ length: Math.floor(now / EVERY) - first + 1 }, (_, step) => (first + step) * EVERY)
  const place = SERVICES.indexOf(service)

  let wasUp: boolean | null = null
  let heardAt = from
  return [...new Set([...usual, ...changes])]
    .sort((one, other) => one - other)
    .map((at) => {
      const isUp = isOnline(world, service, at)
      if (isUp || wasUp !== false) heardAt = at
      const latency = Math.round((at - heardAt) / 1000 + between(chance(world.seed, at / 1000, place), 1, 5))
      const check = { id: Math.floor(at / 1000) * 10 + place, service, at, isUp, wasUp, latency }
      wasUp = isUp
      return check
    })
}
