import { answerData, remoteAnswer, remoteCall, resultOf } from '@/app/remoteCall'
import type { DematAccountChoice, HealthCheck, OrderManager } from '@/types/orderManager'
import { readNow, type Reading } from '../card/readings'

/** Throws where the answer holds no list, so that the screen keeps the one it has. */
function rowsIn<Row>(rows: Row[] | null | undefined): Row[] {
  if (!Array.isArray(rows)) throw new Error('The answer holds no list')
  return rows
}

export async function fetchOrderManagers(): Promise<Reading<OrderManager>[]> {
  return rowsIn(resultOf(await remoteCall('orderManager', 'list', {}, { keepsSession: true }))).map(readNow)
}

export async function fetchBrokers() {
  const answer = await remoteCall('orderManager', 'providerList', {}, { keepsSession: true })
  return rowsIn(resultOf(answer))
}

export async function fetchAccounts(): Promise<DematAccountChoice[]> {
  const answer = await remoteCall('orderManager', 'demateAccountList', {}, { keepsSession: true })
  return rowsIn(answerData(answer))
}

const NO_ANSWER: HealthCheck = { success: false, latency_ms: null, status_code: 0, error: 'Request failed' }

/** Finding a machine unreachable is a result, not a failure, even where the answer says `success: false`. */
export async function checkHealth(id: number): Promise<HealthCheck> {
  try {
    return answerData(await remoteAnswer('orderManager', 'healthCheck', { id })) ?? NO_ANSWER
  } catch {
    return NO_ANSWER
  }
}
