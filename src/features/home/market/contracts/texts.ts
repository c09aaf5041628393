import { formatNumber, formatPercent, money, toNumber } from '@/shared/formats/formatters'
import { signTone, type Tone } from '@/shared/formats/tones'
import type { MarketMover } from '@/types/derivative'

/** Writes prices of contracts and levels of indices, without the rupee sign. A missing one counts as 0. */
export const priceText = (value: unknown) => formatNumber(toNumber(value), { decimals: 2 })

export const changeText = (value: unknown) => formatNumber(toNumber(value), { decimals: 2, sign: 'always' })

export const percentText = (value: unknown) => formatPercent(value, { sign: 'always' })

/** A contract as a short row shows it. */
export interface ContractLine {
  id: number | string
  name: string
  type?: string | null
  facts: readonly (string | null | undefined | false)[]
  value: string
  change?: string
  tone: Tone
}

const isKnown = (value: unknown) => value !== null && value !== undefined

/** The row of a contract among those that moved most. With `counted` it says how many trades there were. */
export function moverLine(mover: MarketMover, counted = false): ContractLine {
  const { id, name, optionType, expiry, strikePrice, ltp, gain, gainPercent, totalTrades } = mover
  return {
    id,
    name,
    type: optionType,
    facts: [
      expiry,
      isKnown(strikePrice) && `Strike ${strikePrice}`,
      counted && isKnown(totalTrades) && `${totalTrades} ${Number(totalTrades) === 1 ? 'trade' : 'trades'}`,
    ],
    value: money.exact(toNumber(ltp)),
    change: `${changeText(gain)} (${percentText(gainPercent)})`,
    tone: signTone(gain),
  }
}
