import { remoteCall } from '@/app/remoteCall'
import type { ListQuery } from '@/shared/useList'
import { listArguments } from '@/stores/tradeListStore'
import type { PagedList } from '@/types/api'
import type { Bot } from '@/types/bot'
import type { Trade, TradeFilters, TradeListStats } from '@/types/trade'

type TradePage = Partial<PagedList<Trade, TradeListStats>>

export const fetchEnterpriseTrades = ({ filters, page, perPage }: ListQuery<TradeFilters>) =>
  remoteCall<TradePage>('enterprise-trade', 'tradeList', { perPage, page, ...listArguments(filters) })

export async function fetchBotChoices(): Promise<Bot[]> {
  return (await remoteCall<{ data?: Bot[] | null }>('bot', 'botList')).data ?? []
}
