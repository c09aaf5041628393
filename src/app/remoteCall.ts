import { createEventHook } from '@vueuse/core'
import type { AxiosRequestConfig } from 'axios'
import { accepted } from '@/shared/failures'
import { serviceAddress } from './config'
import { http } from './http'

/** The resources that answer remote calls. A method's name is unique within its resource only. */
export type Resource =
  | 'users'
  | 'system'
  | 'bot'
  | 'enterprise-bot'
  | 'trade'
  | 'enterprise-trade'
  | 'liveTrading'
  | 'liveTest'
  | 'demateAccount'
  | 'broker'
  | 'onboarding'
  | 'admin'
  | 'admin/troubleshoot'
  | 'command'
  | 'machine'
  | 'orderManager'
  | 'traderManager'

const ended = createEventHook<string>()

/** Tells the method of each call that has ended, also of one that got no answer: it may have been carried out. */
export const onRemoteCallEnd = ended.on

/**
 * Calls a method of the service and returns the whole answer body. Arguments travel beside `method`; a method that
 * wants them nested gets them as `{ data: { … } }`. An answer that says `success: false` is thrown as a failure.
 */
export async function remoteCall<Answer>(...call: Parameters<typeof remoteAnswer>): Promise<Answer> {
  return accepted(await remoteAnswer<Answer>(...call))
}

/** The same for callers to whom a refusal is an answer as well. */
export async function remoteAnswer<Answer>(
  resource: Resource,
  method: string,
  args: object = {},
  config: AxiosRequestConfig = {},
): Promise<Answer> {
  try {
    const answer = await http.request<Answer>({
      ...config,
      url: serviceAddress(`/api/v1/${resource}`),
      method: 'options',
      data: { method, ...args },
    })
    return answer.data
  } finally {
    void ended.trigger(method)
  }
}

/** What an answer body holds: its inner `data` first, then its `data`, then the body itself. */
export function answerData<T>(body: unknown): T | undefined {
  const outer = dataOf(body)
  if (outer === undefined) return body as T
  return (dataOf(outer) ?? outer) as T
}

function dataOf(value: unknown): unknown {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined
  return (value as { data?: unknown }).data ?? undefined
}
