import type { ChartTrade, MarketContractRow, MarketMover, MarketMovers, MarketOverview } from '@/types/derivative'
import type { MarketMethods } from '@/types/remote/markets'
import type { Call } from '../http/context'
import { notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { dayNumber } from '../world/calendar'
import { contractName, contractWith, type Contract } from '../world/contracts'
import { bucketOf, isOpen, percentOf } from '../world/figures'
import { INDICES, type Index } from '../world/indices'
import {
  changeOf,
  contractsOf,
  expiryText,
  suggestedOf,
  toDerivative,
  toMover,
  trendOf,
} from '../world/marketContracts'
import { investedIn } from '../world/positions'
import { quoteOf } from '../world/quotes'
import type { World } from '../world/world'
import { pageOf, selected } from './lists'
import { pnlNow } from './tradeLists'

function marketIn({ world, args }: Call): Index {
  const index = INDICES.find(({ key }) => key === args.text('marketKey') && world.markets.has(key))
  if (!index) throw notFound('Market')
  return index
}

/** Counts the user's trades on each contract, of all time. */
function tradeCounts({ world, user }: Call): (contract: Contract) => number {
  const counts = new Map<number, number>()
  for (const { contract } of world.positionsOf(user.id)) counts.set(contract.id, (counts.get(contract.id) ?? 0) + 1)
  return ({ id }) => counts.get(id) ?? 0
}

function moversOf(call: Call, index: Index, limit: number): Required<MarketMovers> {
  const countOf = tradeCounts(call)
  const movers = contractsOf(call.world, index).map((contract) => toMover(call.world, contract, countOf(contract)))
  /** Counts the contracts of a type: those that rise for a `sign` of 1, those that fall for -1, or all. */
  const count = (type: string, sign?: 1 | -1) =>
    movers.filter(
      ({ optionType, gain }) => optionType === type && (sign === undefined || Math.sign(Number(gain)) === sign),
    ).length
  const first = (rank: (mover: MarketMover) => number) =>
    movers
      .filter((mover) => rank(mover) > 0)
      .sort((one, other) => rank(other) - rank(one))
      .slice(0, limit)
  return {
    gainers: first(({ gainPercent }) => Number(gainPercent)),
    losers: first(({ gainPercent }) => -Number(gainPercent)),
    mostTraded: first(({ totalTrades }) => Number(totalTrades)),
    breadth: {
      totalContracts: movers.length,
      ceContracts: count('CE'),
      ceAdvancing: count('CE', 1),
      ceDeclining: count('CE', -1),
      peContracts: count('PE'),
      peAdvancing: count('PE', 1),
      peDeclining: count('PE', -1),
    },
  }
}

function overviewOf(call: Call, index: Index): MarketOverview {
  const { ltp, netChange, expiryDaysRemaining, expiryDate } = quoteOf(call.world, index)
  const { gainers, losers, breadth } = moversOf(call, index, 5)
  return {
    key: index.key,
    name: index.name,
    shortName: index.shortName,
    isUp: Number(netChange) >= 0,
    ltp,
    netChange,
    netChangePercent: percentOf(Number(netChange), Number(ltp) - Number(netChange)),
    expiryDaysRemaining,
    expiryDate,
    lotSize: index.lotSize,
    contractsCount: breadth.totalContracts,
    suggestions: { totalCount: suggestedOf(call.world, index).length },
    topGainers: gainers,
    topLosers: losers,
  }
}

function getMarketSuggestions(call: Call) {
  const suggested = suggestedOf(call.world, marketIn(call))
  return {
    data: {
      totalCount: suggested.length,
      suggestedIds: suggested.map(({ contract }) => contract.id),
      suggestedScripts: suggested.map(({ contract, suggestion }) => ({
        ...suggestion,
        id: contract.id,
        name: contractName(contract),
      })),
    },
  }
}

/** The trades that the user has opened on a market today. */
function getMarketTradesForChart(call: Call): { data: ChartTrade[] } {
  const { world, user } = call
  const index = marketIn(call)
  const today = dayNumber(world.time())
  const positions = world
    .positionsOf(user.id)
    .filter(({ contract, openedAt }) => contract.index === index && dayNumber(openedAt) === today)
  return {
    data: positions.map((position) => ({
      id: position.id,
      time: position.openedAt / 1000,
      isSell: position.isSell,
      type: position.isSell ? 'SELL' : 'BUY',
      optionType: position.contract.type,
      contractName: contractName(position.contract),
      units: position.lots,
      lotSize: index.lotSize,
      price: position.openPrice,
      totalInvest: investedIn(position),
      botName: position.bot.name,
      isTradeClosed: !isOpen(position),
      [isOpen(position) ? 'currentPnl' : 'totalPNL']: pnlNow(position, world),
    })),
  }
}

function getMarketDerivativesList(call: Call) {
  const { world, args } = call
  const contracts = contractsOf(world, marketIn(call))
  const countOf = tradeCounts(call)
  const priceOf = (contract: Contract) => changeOf(world, contract).price
  const found = selected(contracts, args, {
    searched: (contract) => [contractName(contract), contractName(contract).replaceAll(' ', '')],
    filters: {
      optionType: ({ type }, value) => type.toLowerCase() === value,
      expiry: (contract, value) => expiryText(contract) === value,
      hasTrade: (contract, value) => String(countOf(contract) > 0) === value,
    },
    orders: {
      ltp: priceOf,
      bidP: priceOf,
      askP: priceOf,
      todayChange: (contract) => changeOf(world, contract).change,
      todayChangePercent: (contract) => changeOf(world, contract).percent,
      totalTrades: countOf,
    },
  })
  const { data, meta } = pageOf(found, args, 100)
  const toRow = (contract: Contract): MarketContractRow => ({
    ...toDerivative(world, contract),
    totalTrades: countOf(contract),
  })
  return { data: data.map(toRow), meta, extra: { expiryOptions: [...new Set(contracts.map(expiryText))] } }
}

/** Contracts whose strike is far from the market's level were never listed. */
const exists = (world: World, { index, strike }: Contract) =>
  Math.abs(strike / world.prices.index(index, world.time()) - 1) < 0.2

function getDerivative({ world, user, args }: Call) {
  const contract = contractWith(args.number('id') ?? 0)
  if (!contract || !exists(world, contract)) throw notFound('Derivative')
  const positions = world.positionsOf(user.id).filter((position) => position.contract.id === contract.id)
  const { totalTrades, positiveTradeCount, totalPnL, win_rate } = bucketOf(world, positions)
  const openTrades = positions.filter(isOpen).length
  return {
    data: {
      derivative: toDerivative(world, contract),
      tradeStats: {
        totalTrades,
        openTrades,
        closedTrades: totalTrades - openTrades,
        totalPnl: totalPnL,
        winRate: win_rate,
        winningTrades: positiveTradeCount,
      },
      analyzedData: trendOf(world, contract),
      suggestion: suggestedOf(world, contract.index).find((one) => one.contract.id === contract.id)?.suggestion ?? null,
    },
  }
}

export const marketMethods: Serves<'users', keyof MarketMethods> = {
  getAllMarkets: {
    nested: (call) => ({
      data: INDICES.filter(({ key }) => call.world.markets.has(key)).map((index) => overviewOf(call, index)),
    }),
  },
  getMarketMovers: { nested: (call) => ({ data: moversOf(call, marketIn(call), call.args.number('limit') ?? 5) }) },
  getMarketSuggestions: { nested: getMarketSuggestions },
  getMarketTradesForChart: { nested: getMarketTradesForChart },
  getMarketDerivativesList: { nested: getMarketDerivativesList },
  getDerivative: { flat: getDerivative },
}
