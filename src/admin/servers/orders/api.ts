import { apiService } from '@/app/apiService'
import { answerData, remoteAnswer } from '@/app/remoteCall'
import type { DematAccountChoice, HealthCheck, OrderManager } from '@/types/orderManager'
import { readNow, type Reading } from '../card/readings'

/** Whatever else the service answers is no list, and leaves the one before. */
function rowsIn<Row>(rows: Row[] | null | undefined): Row[] {
  if (!Array.isArray(rows)) throw new Error('The answer holds no list')
  return rows
}

export async function fetchOrderManagers(): Promise<Reading<OrderManager>[]> {
  return rowsIn((await apiService.options('/v1/orderManager', 'list')).data).map(readNow)
}

export async function fetchBrokers() {
  return rowsIn((await apiService.options('/v1/orderManager', 'providerList')).data)
}

export async function fetchAccounts(): Promise<DematAccountChoice[]> {
  return rowsIn((await apiService.options('/v1/orderManager', 'demateAccountList')).data?.data)
}

const NO_ANSWER: HealthCheck = { success: false, latency_ms: null, status_code: 0, error: 'Request failed' }

/** A machine that is ill is an answer as well, however the service words it. */
export async function checkHealth(id: number): Promise<HealthCheck> {
  try {
    return answerData<HealthCheck>(await remoteAnswer('orderManager', 'healthCheck', { id })) ?? NO_ANSWER
  } catch {
    return NO_ANSWER
  }
}
