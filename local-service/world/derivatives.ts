import type { StaffDerivative } from '@/types/derivative'
import { dayNumber, serverTimeText, sessionEnd, sessionStart, startOfDay } from './calendar'
import { contractName, contractWith, type Contract } from './contracts'
import { INDICES, type Index } from './indices'
import { contractsOf } from './marketContracts'
import type { World } from './world'

/** How many days before its expiry a contract is listed. */
const LISTED_FOR = 21

interface Trades {
  byBots: number
  byHand: number
}

/** An index or an option contract, with all users' trades on it. */
export interface Instrument extends Trades {
  id: number
  name: string
  script: string
  index: Index
  contract?: Contract
  isExpired: boolean
}

const none: Trades = { byBots: 0, byHand: 0 }

const ofIndex = (index: Index, place: number): Instrument => ({
  ...none,
  id: place + 1,
  name: index.name,
  script: index.script,
  index,
  isExpired: false,
})

function ofContract(world: World, contract: Contract, trades: Trades): Instrument {
  const name = contractName(contract)
  return {
    ...trades,
    id: contract.id,
    name,
    script: name.replaceAll(' ', ''),
    index: contract.index,
    contract,
    isExpired: sessionEnd(contract.expiryDay) < world.time(),
  }
}

function tradesByContract(world: World): Map<number, Trades> {
  const counts = new Map<number, Trades>()
  for (const { contract, isManual } of world.positions.values()) {
    const { byBots, byHand } = counts.get(contract.id) ?? none
    counts.set(contract.id, { byBots: byBots + Number(!isManual), byHand: byHand + Number(isManual) })
  }
  return counts
}

/** The indices, the contracts that can be traded today, and those that have been traded before. */
export function instrumentsOf(world: World): Instrument[] {
  const trades = tradesByContract(world)
  const tradable = INDICES.flatMap((index) => contractsOf(world, index)).map(({ id }) => id)
  const contracts = [...new Set([...tradable, ...trades.keys()])]
    .flatMap((id) => contractWith(id) ?? [])
    .sort((one, other) => other.expiryDay - one.expiryDay)
  return [
    ...INDICES.map(ofIndex),
    ...contracts.map((contract) => ofContract(world, contract, trades.get(contract.id) ?? none)),
  ]
}

export function toStaffDerivative(world: World, instrument: Instrument): StaffDerivative {
  const { id, name, script, index, contract, isExpired, byBots, byHand } = instrument
  const at = contract ? Math.min(world.time(), sessionEnd(contract.expiryDay)) : world.time()
  const priceAt = (time: number) => (contract ? world.prices.contract(contract, time) : world.prices.index(index, time))
  return {
    id,
    name,
    script,
    marketType: contract ? 'options' : 'index',
    isExpired,
    ltp: priceAt(at),
    open: priceAt(sessionStart(dayNumber(at))),
    lotSize: index.lotSize,
    totalTrades: byBots + byHand,
    botTrades: byBots,
    userTrades: byHand,
    hasTrade: byBots + byHand > 0,
    hasBotTrade: byBots > 0,
    hasUserTrade: byHand > 0,
    createdAt: serverTimeText(startOfDay((contract?.expiryDay ?? dayNumber(at)) - LISTED_FOR)),
    updatedAt: serverTimeText(at),
  }
}
