import { remoteCall } from '@/app/remoteCall'
import { accepted } from '@/shared/failures'
import type { MarketType } from '@/types/market'

export async function fetchMarketTypes(): Promise<MarketType[]> {
  return accepted(await remoteCall<{ data?: MarketType[] | null }>('bot', 'botMarketTypes')).data ?? []
}
