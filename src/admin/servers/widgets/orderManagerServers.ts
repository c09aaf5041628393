import { remoteCall, resultOf } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { CloudProvider } from '@/types/cloudServer'

/** Fetches the providers that rent out servers for order managers. */
export async function fetchProviders(): Promise<readonly CloudProvider[]> {
  return recordsOf(resultOf(await remoteCall('orderManager', 'cloudProviders', {}, { keepsSession: true }))?.providers)
}

export const fetchServer = async (id: number) =>
  resultOf(await remoteCall('orderManager', 'cloudStatus', { cloud_instance_id: id }, { keepsSession: true }))
    ?.cloud_instance
