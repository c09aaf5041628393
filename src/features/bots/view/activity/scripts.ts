import { formatMoney, formatNumber, formatPercent, toNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { BotSuggestedScript } from '@/types/bot'

export const wholeRupees = (value: unknown) => formatMoney(toNumber(value), { decimals: 0, sign: 'never' })

function isRising({ upTrend, downTrend }: BotSuggestedScript): boolean {
  return typeof upTrend === 'boolean' ? upTrend : toNumber(upTrend) > toNumber(downTrend)
}

/** Returns the texts and colours of a watched contract's row. */
export function scriptFigures(script: BotSuggestedScript) {
  const { pnl, pnlInPercentage: share, fluctuationPercentage, fluctuation } = script
  const rises = isRising(script)
  const moved = toNumber(fluctuationPercentage ?? fluctuation, NaN)
  return {
    id: script.id,
    name: script.script || script.name || '',
    lots: `${script.lotSize ?? '-'} lot`,
    rate: wholeRupees(script.currentRate),
    pnl: { text: wholeRupees(pnl), tone: signTone(pnl) },
    share: {
      text: Number.isNaN(toNumber(share, NaN)) ? '0%' : formatPercent(share, { decimals: 1 }),
      tone: signTone(share),
    },
    trend: rises
      ? { text: 'UP', tone: 'profit' as const, icon: 'trending_up' }
      : { text: 'DOWN', tone: 'loss' as const, icon: 'trending_down' },
    fluctuation: Number.isNaN(moved) ? '-' : formatPercent(moved, { decimals: 1, sign: 'always' }),
    suggested: formatNumber(toNumber(script.suggestedCount)),
  }
}
