import { computed, type ComputedRef } from 'vue'
import type { MarketKey } from '@/types/market'

export interface MarketIndex {
  name: string
  shortName: string
  key: MarketKey
  /** The names by which quotes and price series call the index, in full and as a symbol. */
  label: string
  symbol: string
  icon: string
  /** A few facts for users who choose among the indices. */
  about: string
  /** The index's name on an outside chart site, where not every index has a page. */
  chartSymbol?: string
}

/** The indices with all the names that they go by, in the order in which screens list them. */
export const MARKET_INDICES: Record<MarketKey, MarketIndex> = {
  nifty_50: {
    key: 'nifty_50',
    name: 'Nifty 50',
    shortName: 'N50',
    label: 'NIFTY 50',
    symbol: 'NIFTY',
    icon: 'trending_up',
    about: 'Weekly expiry · High liquidity',
    chartSymbol: 'NSE:NIFTY',
  },
  bank_nifty: {
    key: 'bank_nifty',
    name: 'Bank Nifty',
    shortName: 'BN',
    label: 'BANK NIFTY',
    symbol: 'BANKNIFTY',
    icon: 'account_balance',
    about: 'High volatility · Intraday',
    chartSymbol: 'NSE:BANKNIFTY',
  },
  nifty_fin_service: {
    key: 'nifty_fin_service',
    name: 'Nifty Fin Service',
    shortName: 'NFS',
    label: 'NIFTY FIN SERVICE',
    symbol: 'FINNIFTY',
    icon: 'monetization_on',
    about: 'Weekly expiry · Financials',
  },
  nifty_mid_select: {
    key: 'nifty_mid_select',
    name: 'NIFTY MID SELECT',
    shortName: 'NMS',
    label: 'NIFTY MID SELECT',
    symbol: 'MIDCPNIFTY',
    icon: 'show_chart',
    about: 'Midcap index · Weekly',
  },
  sensex: {
    key: 'sensex',
    name: 'SENSEX',
    shortName: 'SX',
    label: 'BSE SENSEX',
    symbol: 'SENSEX',
    icon: 'stacked_line_chart',
    about: 'BSE weekly · One account',
    chartSymbol: 'BSE:SENSEX',
  },
}

export const isMarketKey = (key: string): key is MarketKey => Object.hasOwn(MARKET_INDICES, key)

/** The index that a quote or a price series names, by its label or its symbol. */
export const marketLabelled = (label: string): MarketIndex | undefined =>
  Object.values(MARKET_INDICES).find((index) => index.label === label || index.symbol === label)

/** Patterns of names, tried in this order: "NIFTY" stands in most names, so it comes last. */
const NAMED: readonly (readonly [RegExp, MarketKey])[] = [
  [/BANK ?NIFTY|NIFTY BANK/, 'bank_nifty'],
  [/SENSEX/, 'sensex'],
  [/NIFTY FIN|FINNIFTY|\bNFS\b/, 'nifty_fin_service'],
  [/NIFTY MID|MIDCPNIFTY|\bNMS\b/, 'nifty_mid_select'],
  [/NIFTY/, 'nifty_50'],
]

/** The market that a quote or a price series is of, however the service writes its label. */
export function marketKeyOf(label: unknown): MarketKey | undefined {
  const upper = typeof label === 'string' ? label.toUpperCase() : ''
  return NAMED.find(([name]) => name.test(upper))?.[1]
}

/** The markets in a comma-separated text of keys, in its order; unknown keys are dropped. */
export function enabledMarkets(keys?: string | null): MarketIndex[] {
  return (keys ?? '')
    .split(',')
    .map((key) => key.trim())
    .filter(isMarketKey)
    .map((key) => MARKET_INDICES[key])
}

/** @public */
export function useEnabledMarkets(keys?: string | null): ComputedRef<MarketIndex[]> {
  return computed(() => enabledMarkets(keys))
}

export function getMarketName(key: string): string {
  return isMarketKey(key) ? MARKET_INDICES[key].name : key
}

export function getMarketShortName(key: string): string {
  return isMarketKey(key) ? MARKET_INDICES[key].shortName : key
}

/** The index's page on an outside chart site; not every index has one. */
export function getTradingViewChartUrl(key: string): string | null {
  const symbol = isMarketKey(key) ? MARKET_INDICES[key].chartSymbol : undefined
  return symbol ? `https://www.tradingview.com/chart/?symbol=${encodeURIComponent(symbol)}` : null
}
