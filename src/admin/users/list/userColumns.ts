import { formatMoney, formatNumber, percentOf, toNumber } from '@/shared/formats/formatters'
import { toneOf } from '@/shared/formats/tones'
import type { UserRecord } from '@/types/user'
import type { Column } from '@/ui/columns'

function winRate({ tradeStats }: UserRecord): string {
  const total = toNumber(tradeStats?.totalTrades)
  return percentOf(tradeStats?.profitTrades, total).toFixed(1)
}

function activeBots({ botStats }: UserRecord): string | undefined {
  const active = toNumber(botStats?.activeBots)
  return active > 0 ? `${active} active` : undefined
}

export const userColumns: Column<UserRecord>[] = [
  { name: 'id', label: 'ID', format: (id) => `#${id}` },
  { name: 'name', label: 'User', isTitle: true },
  { name: 'plan', label: 'Plan' },
  { name: 'onboardingProgress', label: 'Setup' },
  {
    name: 'trades',
    label: 'Trades',
    num: true,
    decides: true,
    value: ({ tradeStats }) => toNumber(tradeStats?.totalTrades),
  },
  {
    name: 'pnl',
    label: 'P&L',
    num: true,
    decides: true,
    value: ({ tradeStats }) => toNumber(tradeStats?.totalPnL),
    format: (pnl) => formatMoney(pnl),
    tone: (pnl) => toneOf(pnl),
    caption: (user) => `${winRate(user)}% WR`,
  },
  {
    name: 'bots',
    label: 'Bots',
    num: true,
    value: ({ botStats, bots }) => toNumber(botStats?.totalBots) || (bots?.length ?? 0),
    format: (count) => formatNumber(count),
    caption: activeBots,
  },
]
