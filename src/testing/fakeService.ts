import { AxiosError, AxiosHeaders, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { apiService } from '@/app/apiService'
import { api, http } from '@/app/http'

export interface SentRequest {
  /** The address below "/api", or the whole one. */
  path: string
  verb: string
  body: unknown
  params: unknown
  headers: AxiosHeaders
}

/** An answer other than 200. */
export class Refusal {
  constructor(
    readonly status: number,
    readonly body: unknown = {},
  ) {}
}

/**
 * Stands in for the service below the HTTP clients, so that a test sees what really leaves them. Returns the requests
 * sent so far; an answer that is a promise keeps its request waiting.
 */
export function fakeService(answer: (request: SentRequest) => unknown): SentRequest[] {
  const sent: SentRequest[] = []

  async function adapter(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
    const address = http.getUri({ baseURL: config.baseURL, url: config.url })
    const request: SentRequest = {
      path: address.replace(/^https?:\/\/[^/]+(?:\/api(?=\/))?/, ''),
      verb: config.method ?? 'get',
      body: typeof config.data === 'string' ? JSON.parse(config.data) : config.data,
      params: config.params,
      headers: AxiosHeaders.from(config.headers),
    }
    sent.push(request)
    const reply = await answer(request)
    const refused = reply instanceof Refusal
    const response: AxiosResponse = {
      status: refused ? reply.status : 200,
      statusText: '',
      data: refused ? reply.body : reply,
      headers: {},
      config,
    }
    if (!refused || config.validateStatus?.(reply.status)) return response
    throw new AxiosError(`Request failed with status code ${reply.status}`, undefined, config, null, response)
  }

  for (const client of [http, api, apiService.getHttpClient()]) client.defaults.adapter = adapter
  return sent
}
