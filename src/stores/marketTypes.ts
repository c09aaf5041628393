import { remoteCall } from '@/app/remoteCall'
import type { MarketType } from '@/types/market'

export async function fetchMarketTypes(): Promise<MarketType[]> {
  return (await remoteCall('bot', 'botMarketTypes')).data ?? []
}
