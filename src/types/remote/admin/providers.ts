import type { ActionAnswer, Numeric } from '../../api'
import type { ProviderConfig, ProviderSecret, UpiPayeeConfig, ZelvoStatus } from '../../provider'
import type { Data } from '../answers'

/** An empty text clears a secret. */
export type SecretChange = { [Key in ProviderSecret]: Record<Key, string> }[ProviderSecret]

interface ReceivingAccount {
  receive_identity_id: string
  receive_vpa: string
  ttl_seconds: Numeric
}

type Config = () => Data<ProviderConfig>
type Update<Change> = (body: { data: Change }) => ActionAnswer

/** What staff see and set of the payment providers. */
export interface AdminProviderMethods {
  adminProviderCreemConfig: Config
  adminProviderCreemConfigUpdate: Update<SecretChange>
  adminProviderTagadapayConfig: Config
  adminProviderTagadapayConfigUpdate: Update<SecretChange | { store_id: string }>
  adminProviderZelvoConfig: Config
  adminProviderZelvoConfigUpdate: Update<SecretChange | ReceivingAccount>
  adminProviderZelvoStatus: () => Data<ZelvoStatus>
  /** The service keeps the new signing secret for itself. */
  adminProviderZelvoRegisterWebhook: () => ActionAnswer
  adminProviderUpiConfig: () => Data<UpiPayeeConfig>
  adminProviderUpiConfigUpdate: Update<UpiPayeeConfig>
}
