import { remoteCall } from '@/app/remoteCall'
import type { CloudProvider } from '@/types/cloudServer'

/** Who rents out servers for order managers. */
export async function fetchProviders(): Promise<CloudProvider[]> {
  return (await remoteCall('orderManager', 'cloudProviders', {}, { keepsSession: true })).data?.providers ?? []
}

export const fetchServer = async (id: number) =>
  (await remoteCall('orderManager', 'cloudStatus', { cloud_instance_id: id }, { keepsSession: true })).data
    ?.cloud_instance
