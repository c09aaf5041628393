import type { ContractSuggestion, Derivative, MarketMover, TrendAnalysis } from '@/types/derivative'
import { dayNumber, previousClose, serverTimeText, sessionStart, shortDate, startOfDay } from './calendar'
import { contractName, createContract, expiryFor, type Contract } from './contracts'
import { percentOf } from './figures'
import type { Index } from './indices'
import { money } from './random'
import { contractNear } from './suggestedScripts'
import type { World } from './world'

const MINUTE = 60_000
/** How many strikes are listed on either side of the last close. */
const STRIKES = 12
/** Which strikes are watched for suggestions, counted from the money outwards. */
const WATCHED = [0, 1, 2, 3]
/** In how many of the last fifteen minutes a suggested contract must have risen. */
const RISES = 8

/** The contracts that can be traded today, of this expiry and the next one. */
export function contractsOf(world: World, index: Index): Contract[] {
  const time = world.time()
  const middle = Math.round(world.prices.index(index, previousClose(time)) / index.strikeStep)
  const expiry = expiryFor(index, time)
  return [expiry, expiryFor(index, startOfDay(expiry + 1))].flatMap((day) =>
    Array.from({ length: 2 * STRIKES + 1 }, (_, place) => (middle - STRIKES + place) * index.strikeStep).flatMap(
      (strike) => [createContract(index, strike, 'CE', day), createContract(index, strike, 'PE', day)],
    ),
  )
}

export const expiryText = ({ expiryDay }: Contract) => shortDate(expiryDay)

/** The present price of a contract, and its change since the last close. */
export function changeOf(world: World, contract: Contract) {
  const time = world.time()
  const price = world.prices.contract(contract, time)
  const before = world.prices.contract(contract, previousClose(time))
  return { price, change: money(price - before), percent: percentOf(price - before, before) }
}

export function toDerivative(world: World, contract: Contract): Derivative {
  const time = world.time()
  const { price, change, percent } = changeOf(world, contract)
  const spread = Math.max(0.05, Math.round(price / 50) / 20)
  const name = contractName(contract)
  return {
    id: contract.id,
    name,
    script: name.replaceAll(' ', ''),
    optionType: contract.type,
    strikePrice: contract.strike,
    expiry: expiryText(contract),
    lotSize: contract.index.lotSize,
    ltp: price,
    open: world.prices.contract(contract, sessionStart(dayNumber(time))),
    bidP: money(Math.max(0.05, price - spread)),
    askP: money(price + spread),
    atp: trendOf(world, contract).average,
    todayChange: change,
    todayChangePercent: percent,
    updatedAt: serverTimeText(time),
  }
}

export function toMover(world: World, contract: Contract, totalTrades: number): MarketMover {
  const { price, change, percent } = changeOf(world, contract)
  return {
    id: contract.id,
    name: contractName(contract),
    optionType: contract.type,
    expiry: expiryText(contract),
    strikePrice: contract.strike,
    ltp: price,
    gain: change,
    gainPercent: percent,
    totalTrades,
  }
}

/** The price at each full minute from `start` on, and the present one. */
function minutesSince(world: World, contract: Contract, start: number): number[] {
  const time = world.time()
  const count = Math.max(0, Math.ceil((time - start) / MINUTE))
  return [...Array.from({ length: count }, (_, minute) => start + minute * MINUTE), time].map((at) =>
    world.prices.contract(contract, at),
  )
}

const movesIn = (prices: number[]) => prices.slice(1).map((price, place) => price - (prices[place] ?? price))
const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

/** How a contract's price has moved today, minute by minute. */
export function trendOf(world: World, contract: Contract) {
  const prices = minutesSince(world, contract, sessionStart(dayNumber(world.time())))
  const moves = movesIn(prices)
  const highest = Math.max(...prices)
  const lowest = Math.min(...prices)
  const upTrendCount = moves.filter((move) => move > 0).length
  const downTrendCount = moves.filter((move) => move < 0).length
  return {
    upTrend: upTrendCount > downTrendCount,
    downTrend: downTrendCount > upTrendCount,
    upTrendCount,
    downTrendCount,
    fluctuationPercentage: percentOf(highest - lowest, lowest),
    highest,
    lowest,
    average: money(sum(prices) / prices.length),
    averageMovement: money(sum(moves.map(Math.abs)) / Math.max(1, moves.length)),
  } satisfies TrendAnalysis
}

/** The suggested contracts of an index: those near the money that have been rising. */
export const suggestedOf = (world: World, index: Index) =>
  (['CE', 'PE'] as const)
    .flatMap((type) => WATCHED.map((steps) => contractNear(world, index, type, steps)))
    .flatMap((contract) => {
      const suggestion = suggestionOf(world, contract)
      return suggestion.suggestedCount >= RISES ? [{ contract, suggestion }] : []
    })

/** A contract with the result of a lot bought a quarter of an hour ago. */
function suggestionOf(world: World, contract: Contract) {
  const time = world.time()
  const prices = minutesSince(world, contract, time - 15 * MINUTE)
  const [cost = 0] = prices
  const currentRate = world.prices.contract(contract, time)
  const { lotSize } = contract.index
  return {
    type: contract.type,
    suggestedCount: movesIn(prices).filter((move) => move > 0).length,
    cost,
    currentRate,
    lotSize,
    pnl: money((currentRate - cost) * lotSize),
    pnlInPercentage: percentOf(currentRate - cost, cost),
    updatedAt: serverTimeText(time),
  } satisfies ContractSuggestion
}
