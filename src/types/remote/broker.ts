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
  /** Switches whether the user says to have an account at the broker. */
  toggleSelection: (body: { broker_slug: string }) => ActionAnswer
}
