import type { BrokerAnalytics } from '../../brokerAnalytics'
import type { Data } from '../answers'

export interface BrokerAnalyticsPaths {
  'GET /admin/brokers/analytics': () => Data<BrokerAnalytics>
}
