import { computed, type ComputedRef } from 'vue'
import type { MarketKey } from '@/types/market'

export interface MarketIndex {
  name: string
  shortName: string
  key: MarketKey
}

/** @public */
export const MARKET_INDICES: Record<MarketKey, MarketIndex> = {
  nifty_50: { name: 'Nifty 50', shortName: 'N50', key: 'nifty_50' },
  bank_nifty: { name: 'Bank Nifty', shortName: 'BN', key: 'bank_nifty' },
  nifty_fin_service: { name: 'Nifty Fin Service', shortName: 'NFS', key: 'nifty_fin_service' },
  nifty_mid_select: { name: 'NIFTY MID SELECT', shortName: 'NMS', key: 'nifty_mid_select' },
  sensex: { name: 'SENSEX', shortName: 'SX', key: 'sensex' },
}

const CHART_SYMBOLS: Partial<Record<MarketKey, string>> = {
  nifty_50: 'NSE%3ANIFTY',
  bank_nifty: 'NSE%3ABANKNIFTY',
  sensex: 'BSE%3ASENSEX',
}

const isMarketKey = (key: string): key is MarketKey => Object.hasOwn(MARKET_INDICES, key)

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

/**
 * The index's page on an outside chart site; not every index has one.
 * @public
 */
export function getTradingViewChartUrl(key: string): string | null {
  const symbol = isMarketKey(key) ? CHART_SYMBOLS[key] : undefined
  return symbol ? `https://www.tradingview.com/chart/?symbol=${symbol}` : null
}
