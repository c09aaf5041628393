import type { ActionAnswer } from '../api'
import type { CloudDeployAnswer, CloudProvider } from '../cloudServer'
import type { DematAccountChoice, HealthCheck, OrderManager, OrderManagerSettings } from '../orderManager'
import type { Data } from './answers'

/** Which server to rent, by the provider's codes. */
export interface RentedServer {
  name: string
  provider: string
  region: string
  size: string
}

export interface OrderManagerMethods {
  list: () => Data<OrderManager[]>
  store: (body: OrderManagerSettings) => ActionAnswer
  /** The account can be changed alone. */
  update: (body: { id: number } & (OrderManagerSettings | { demate_accounts_model_id: number })) => ActionAnswer
  /** For a machine that was set up by hand; the server itself stays. */
  destroy: (body: { id: number }) => ActionAnswer
  healthCheck: (body: { id: number }) => Data<HealthCheck>
  providerList: () => Data<{ id: number; name: string }[]>
  demateAccountList: () => Data<Data<DematAccountChoice[]>>
  cloudProviders: () => Data<{ providers?: CloudProvider[] }>
  /** Answers at once; the server takes its time. It is for one user's account, or told by itself. */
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
  /** The machine goes with its server. */
  cloudDestroy: (body: { order_manager_id: number }) => ActionAnswer
}
