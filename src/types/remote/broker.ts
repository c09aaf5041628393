import type { ActionAnswer } from '../api'
import type { BrokerCredentials, BrokerProvider, ConnectBrokerResult } from '../broker'
import type { Data } from './answers'

export interface BrokerMethods {
  brokerList: () => Data<BrokerProvider[]>
  connectBroker: (body: {
    demate_id?: number
    provider_id: number
    credentials: BrokerCredentials
  }) => ConnectBrokerResult
  /** Turns the user's answer for a broker into the other one. */
  toggleSelection: (body: { broker_slug: string }) => ActionAnswer
}
