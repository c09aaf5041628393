import { dayNumber, sessionStart } from './calendar'
import type { Contract } from './contracts'
import { INDICES, type Index } from './indices'
import { chance } from './random'

const SESSION_SECONDS = 6.25 * 3600
/** 15:30 in India, as a share of a day in UTC. */
const EXPIRY_HOUR = 10 / 24

/** Waves that make up an index's path: share of the level, period in minutes. */
const WAVES = [
  [0.021, 43_000],
  [0.009, 9_700],
  [0.003, 187],
  [0.001, 23],
  [0.0004, 3.1],
] as const

export interface Prices {
  index: (index: Index, time: number) => number
  contract: (contract: Contract, time: number) => number
}

/** The prices that were made, by their seed. They depend on nothing else, so a new world can take over known ones. */
const made = new Map<number, Prices>()

/**
 * Makes the prices. They are functions of time and not the outcome of ticks: all figures of one moment come from the
 * same price.
 */
export function pricesFor(seed: number): Prices {
  const prices = made.get(seed) ?? createPrices(seed)
  made.set(seed, prices)
  return prices
}

function createPrices(seed: number): Prices {
  /** The prices of an index in each second of a day's session, by index and day; 0 where nobody has asked yet. */
  const sessions = new Map<number, Float64Array>()
  /** The phase at which each wave of each index begins. */
  const phases = INDICES.map((_, place) => WAVES.map((_, wave) => 2 * Math.PI * chance(seed, place, wave)))

  const compute = (index: Index, second: number) => {
    const place = INDICES.indexOf(index)
    const path = WAVES.reduce(
      (sum, [share, period], wave) =>
        sum + share * Math.sin((2 * Math.PI * second) / (period * 60) + (phases[place]?.[wave] ?? 0)),
      (chance(seed, place, second) - 0.5) * 0.0001,
    )
    return Math.round(index.level * (1 + path) * 20) / 20
  }

  const priceOfIndex = (index: Index, time: number) => {
    const day = dayNumber(time)
    const second = Math.floor((time - sessionStart(day)) / 1000)
    if (second < 0 || second >= SESSION_SECONDS) return compute(index, Math.floor(time / 1000))
    const key = day * INDICES.length + INDICES.indexOf(index)
    const known = sessions.get(key) ?? new Float64Array(SESSION_SECONDS)
    sessions.set(key, known)
    return (known[second] ||= compute(index, Math.floor(time / 1000)))
  }

  return {
    index: priceOfIndex,
    contract(contract, time) {
      const spot = priceOfIndex(contract.index, time)
      const inTheMoney = contract.type === 'CE' ? spot - contract.strike : contract.strike - spot
      const days = Math.max(0, contract.expiryDay + EXPIRY_HOUR - time / 86_400_000)
      const timeValue = spot * 0.0028 * Math.sqrt(days + 0.05)
      const price = Math.max(0, inTheMoney) + timeValue * Math.exp(-Math.abs(inTheMoney) / (2 * timeValue))
      return Math.max(0.05, Math.round(price * 20) / 20)
    },
  }
}
