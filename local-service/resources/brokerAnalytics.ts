import type { BrokerAnalyticsPaths } from '@/types/remote/paths/brokers'
import type { ServesPaths } from '../http/pathRoutes'
import { brokerAnalytics } from '../world/brokerAnalytics'

export const brokerAnalyticsPaths: ServesPaths<keyof BrokerAnalyticsPaths> = {
  'GET /admin/brokers/analytics': ({ world }) => ({ data: brokerAnalytics(world) }),
}
