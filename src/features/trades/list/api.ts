import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { ListQuery } from '@/shared/loads/useList'
import { listArguments } from '@/stores/tradeListStore'
import type { Bot } from '@/types/bot'
import type { TradeFilters } from '@/types/trade'

export const fetchEnterpriseTrades = ({ filters, page, perPage }: ListQuery<TradeFilters>) =>
  remoteCall('enterprise-trade', 'tradeList', { perPage, page, ...listArguments(filters) })

export async function fetchBotChoices(): Promise<Bot[]> {
  return recordsOf((await remoteCall('bot', 'botList')).data)
}
