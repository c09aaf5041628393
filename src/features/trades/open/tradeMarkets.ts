import { getMarketShortName, marketLabelled } from '@/shared/catalogues/markets'
import type { MarketKey } from '@/types/market'
import type { Trade } from '@/types/trade'
import { marketKeyFromDerivativeName, optionTypeFromDerivativeName } from '../widgets/tradeFigures'
import { logRecord, logsOf } from '../widgets/logs/logRecord'

/** Markets by the labels that quotes, open counts and price series carry, in the order in which screens list them. */
export const MARKET_LABELS = ['NIFTY', 'BANKNIFTY', 'BSE SENSEX'] as const
export type MarketLabel = (typeof MARKET_LABELS)[number]

const LABEL_PATTERNS: readonly (readonly [RegExp, MarketLabel])[] = [
  [/^BANKNIFTY$|NIFTY BANK|BANK NIFTY/, 'BANKNIFTY'],
  [/NIFTY/, 'NIFTY'],
  [/^(BSE )?SENSEX$/, 'BSE SENSEX'],
]

export function marketLabelOf(name?: string | null): MarketLabel | undefined {
  const upper = (name ?? '').toUpperCase()
  return LABEL_PATTERNS.find(([pattern]) => pattern.test(upper))?.[1]
}

/** Lists what the bot recorded about the contract with each signal event. */
const contractRecords = (trade: Trade) => logsOf(trade).map((log) => logRecord(log, { unwrapClose: true }))

const upperText = (value: unknown) => (typeof value === 'string' ? value.toUpperCase() : '')

export type OptionType = 'CE' | 'PE'
const isOptionType = (text: string): text is OptionType => text === 'CE' || text === 'PE'

export function tradeOptionType(trade: Trade): OptionType | undefined {
  for (const { type, instrumentType } of contractRecords(trade)) {
    const found = [type, instrumentType].map(upperText).find(isOptionType)
    if (found) return found
  }
  return optionTypeFromDerivativeName(trade.derivativeName)
}

/** Markets by a word in the underlying's name. The first match wins, as "NIFTY" stands in most names. */
const UNDERLYINGS: readonly (readonly [word: string, MarketKey])[] = [
  ['BANK', 'bank_nifty'],
  ['MID', 'nifty_mid_select'],
  ['FIN', 'nifty_fin_service'],
  ['SENSEX', 'sensex'],
  ['NIFTY', 'nifty_50'],
]

function tradeMarketKey(trade: Trade): MarketKey | undefined {
  for (const { underlying } of contractRecords(trade)) {
    const name = upperText(underlying)
    const found = UNDERLYINGS.find(([word]) => name.includes(word))
    if (found) return found[1]
  }
  return marketKeyFromDerivativeName(trade.derivativeName)
}

export const indexNameOf = ({ baseDerivativeName, botTypeName }: Trade) => baseDerivativeName || botTypeName || ''

/** The heading under which a position is listed. */
export function groupLabelOf(trade: Trade): string {
  const label = marketLabelOf(indexNameOf(trade))
  if (label) return label
  const key = tradeMarketKey(trade)
  return key ? getMarketShortName(key) : 'Other'
}

const keyOf = (label: string) => marketLabelled(label)?.key ?? label

/** Tells whether two labels mean the same market: quotes and counts may name it in different ways. */
export const isSameMarket = (label: string, other: string) => keyOf(label) === keyOf(other)

/** Shortens the label of a market that the account's summary counts apart. Others keep theirs. */
export const shortLabelOf = (label: string) =>
  (MARKET_LABELS.some((known) => known === label) && marketLabelled(label)?.shortName) || label

export function marketIconOf(label: string): string {
  const upper = label.toUpperCase()
  if (upper.includes('BANK')) return 'account_balance'
  return upper.includes('NIFTY') ? 'trending_up' : 'show_chart'
}
