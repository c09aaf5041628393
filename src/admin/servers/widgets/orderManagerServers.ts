import { apiService } from '@/app/apiService'
import type { CloudProvider } from '@/types/cloudServer'

/** Who rents out servers for order managers. */
export async function fetchProviders(): Promise<CloudProvider[]> {
  return (await apiService.options('/v1/orderManager', 'cloudProviders')).data?.providers ?? []
}

export const fetchServer = async (id: number) =>
  (await apiService.options('/v1/orderManager', 'cloudStatus', { cloud_instance_id: id })).data?.cloud_instance
