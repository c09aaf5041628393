import type { ActionAnswer } from '../api'
import type { CloudDeployAnswer, CloudProvider } from '../cloudServer'
import type { DematAccountChoice, HealthCheck, OrderManager, OrderManagerSettings } from '../orderManager'
import type { Data } from './answers'

/** The server to rent, by the codes of its provider. */
export interface RentedServer {
  name: string
  provider: string
  region: string
  size: string
}

export interface OrderManagerMethods {
  list: () => Data<OrderManager[]>
  store: (body: OrderManagerSettings) => ActionAnswer
  /** The broker account can also be sent alone. */
  update: (body: { id: number } & (OrderManagerSettings | { demate_accounts_model_id: number })) => ActionAnswer
  /** Removes a machine that was set up by hand. The server itself is left as it is. */
  destroy: (body: { id: number }) => ActionAnswer
  healthCheck: (body: { id: number }) => Data<HealthCheck>
  providerList: () => Data<{ id: number; name: string }[]>
  demateAccountList: () => Data<Data<DematAccountChoice[]>>
  cloudProviders: () => Data<{ providers?: CloudProvider[] }>
  /**
   * Orders a server and answers at once, although the server takes a while to start. The machine is meant either for
   * the account of a given user, or for the broker and account that are sent.
   */
  cloudDeploy: (
    body: RentedServer &
      (
        | { user_id: number; demate_accounts_model_id: number }
        | { demate_provider_model_id: number | null; demate_accounts_model_id: number | null }
      ),
  ) => Data<CloudDeployAnswer>
  cloudStatus: (
    body: { cloud_instance_id: number } | { order_manager_id: number },
  ) => Data<Pick<OrderManager, 'cloud_instance' | 'static_ip' | 'last_seen_at'>>
  /** Removes the machine together with its rented server. */
  cloudDestroy: (body: { order_manager_id: number }) => ActionAnswer
}
