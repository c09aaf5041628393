import { remoteCall } from '@/app/remoteCall'
import type { MarketType } from '@/types/market'

export async function fetchMarketTypes(): Promise<MarketType[]> {
  return (await remoteCall<{ data?: MarketType[] | null }>('bot', 'botMarketTypes')).data ?? []
}
