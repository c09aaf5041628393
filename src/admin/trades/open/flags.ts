import { optionTypeFromDerivativeName } from '@/features/trades/widgets/tradeFigures'
import { isRecord } from '@/shared/answers/rows'
import { eventTooltip } from '@/shared/catalogues/useTradeEventBadges'
import { toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { AdminTradeRow } from '@/types/remote/admin/trades'
import type { TradeLog, TradeLogData } from '@/types/tradeLog'

export interface Flag {
  label: string
  tone: Tone
  /** The tooltip, which may have several lines. */
  title: string
}

const SHOWN = 4

const SHORT: Record<string, string> = {
  CLOSE: 'CL',
  IN_PROFIT: 'P',
  IN_LOSS: 'L',
  HALF_PROFIT_CROSSED: 'HP',
  LOSING_PROFIT: 'LP',
  CONTINUE_LOSS: 'CL',
}

function toneOf(type: string): Tone {
  if (type === 'CLOSE') return 'info'
  if (type.includes('PROFIT')) return 'profit'
  return type.includes('LOSS') ? 'loss' : 'neutral'
}

function flagOf(log: TradeLog): Flag {
  const type = (log.type ?? '').toUpperCase()
  const count = toNumber(log.count, 1)
  return {
    label: (SHORT[type] ?? type.slice(0, 4)) + (count > 1 ? `×${count}` : ''),
    tone: toneOf(type),
    title: eventTooltip(log),
  }
}

const logsIn = ({ logs }: AdminTradeRow) => (Array.isArray(logs) ? logs : [])

/** The latest events that a bot has noted about a trade, newest first. */
export const latestFlags = (trade: AdminTradeRow): Flag[] =>
  [...logsIn(trade)]
    .sort((one, other) => toNumber(other.id) - toNumber(one.id))
    .slice(0, SHOWN)
    .map(flagOf)

type Names = readonly (readonly [RegExp, string])[]
const OTHERS: Names = [
  [/SENSEX/, 'SX'],
  [/NIFTY/, 'N50'],
]
/** Short names of indices, by what a name contains. The first match counts. */
const UNDERLYINGS: Names = [[/BANK/, 'BNF'], [/MID/, 'MID'], [/FIN/, 'FIN'], ...OTHERS]
const CONTRACTS: Names = [
  [/BANK NIFTY|^BANKNIFTY/, 'BNF'],
  [/MIDCP|NIFTY MID/, 'MID'],
  [/FINNIFTY|NIFTY FIN/, 'FIN'],
  ...OTHERS,
]

const upper = (value: unknown) => String(value ?? '').toUpperCase()
const tagIn = (names: Names, text: string) => names.find(([name]) => name.test(text))?.[1]

const detailsIn = (trade: AdminTradeRow): TradeLogData[] =>
  logsIn(trade).flatMap(({ data }) => {
    const details = isRecord(data?.script) ? data.script : data
    return isRecord(details) ? [details] : []
  })

/** The short name of the index that a trade is on: as its bot has noted it, else as the contract's name tells it. */
export function marketTag(trade: AdminTradeRow): string | undefined {
  for (const { underlying } of detailsIn(trade)) {
    const tag = tagIn(UNDERLYINGS, upper(underlying))
    if (tag) return tag
  }
  return tagIn(CONTRACTS, upper(trade.derivativeName))
}

export function optionType(trade: AdminTradeRow): string | undefined {
  const noted = detailsIn(trade).map(({ type, instrumentType }) => upper(type ?? instrumentType))
  return noted.find((type) => type === 'CE' || type === 'PE') ?? optionTypeFromDerivativeName(trade.derivativeName)
}
