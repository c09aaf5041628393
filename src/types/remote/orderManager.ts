import type { CloudDeployAnswer, CloudInstance, CloudProvider } from '../orderManager'
import type { Data } from './answers'

export interface OrderManagerMethods {
  cloudProviders: () => Data<{ providers?: CloudProvider[] }>
  /** Answers at once; the server takes its time. */
  cloudDeploy: (body: {
    name: string
    provider: string
    region: string
    size: string
    user_id: number
    demate_accounts_model_id: number
  }) => Data<CloudDeployAnswer>
  cloudStatus: (body: { cloud_instance_id: number }) => Data<{ cloud_instance?: CloudInstance | null }>
}
