import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { MarketType } from '@/types/market'

export async function fetchMarketTypes(): Promise<MarketType[]> {
  return recordsOf((await remoteCall('bot', 'botMarketTypes')).data)
}
