import { remoteCall } from '@/app/remoteCall'
import { listArguments } from '@/stores/tradeListStore'
import type { PagedList } from '@/types/api'
import type { Bot } from '@/types/bot'
import type { Trade, TradeFilters, TradeListStats } from '@/types/trade'

export async function fetchEnterpriseTrades(
  filters: TradeFilters,
  page: number,
  perPage: number,
): Promise<PagedList<Trade, TradeListStats>> {
  const args = { perPage, page, ...listArguments(filters) }
  type Answer = Partial<PagedList<Trade, TradeListStats>>
  const { data, meta } = await remoteCall<Answer>('enterprise-trade', 'tradeList', args)
  const trades = data ?? []
  return {
    data: trades,
    meta: {
      current_page: page,
      per_page: perPage,
      total: meta?.total ?? trades.length,
      last_page: Math.max(1, meta?.last_page ?? 1),
      from: meta?.from ?? 0,
      to: meta?.to ?? 0,
      stats: meta?.stats,
    },
  }
}

export async function fetchBotChoices(): Promise<Bot[]> {
  return (await remoteCall<{ data?: Bot[] | null }>('bot', 'botList')).data ?? []
}
