import type { ActionAnswer, Numeric } from '../../api'
import type { ProviderConfig, UpiPayeeConfig, ZelvoStatus } from '../../provider'
import type { Data } from '../answers'

/** A new value for one of a provider's secrets. An empty text clears the secret. */
export type SecretChange = { api_key: string } | { webhook_secret: string }

interface ReceivingAccount {
  receive_identity_id: string
  receive_vpa: string
  ttl_seconds: Numeric
}

type Config = () => Data<ProviderConfig>
type Update<Change> = (body: { data: Change }) => ActionAnswer

/** Requests of the staff about the settings of payment providers. */
export interface AdminProviderMethods {
  adminProviderCreemConfig: Config
  adminProviderCreemConfigUpdate: Update<SecretChange>
  adminProviderTagadapayConfig: Config
  adminProviderTagadapayConfigUpdate: Update<SecretChange | { store_id: string }>
  adminProviderZelvoConfig: Config
  adminProviderZelvoConfigUpdate: Update<SecretChange | ReceivingAccount>
  adminProviderZelvoStatus: () => Data<ZelvoStatus>
  /** The answer doesn't contain the new signing secret, which the service keeps to itself. */
  adminProviderZelvoRegisterWebhook: () => ActionAnswer
  adminProviderUpiConfig: () => Data<UpiPayeeConfig>
  adminProviderUpiConfigUpdate: Update<UpiPayeeConfig>
}
