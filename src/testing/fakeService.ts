import { AxiosError, AxiosHeaders, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { http } from '@/app/http'
import { deferred } from './deferred'

export interface SentRequest {
  /** The path below "/api", or the whole path of any other address. */
  path: string
  verb: string
  body: unknown
  params: unknown
  headers: AxiosHeaders
}

/** An answer with another status than 200. */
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
    const address = http.getUri({ url: config.url })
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

  http.defaults.adapter = adapter
  return sent
}

/** A remote call that waits until the test answers it. */
interface HeldCall extends SentRequest {
  body: Record<string, unknown>
  answer: (reply: unknown) => void
}

/**
 * Like `fakeService`, for remote calls by their method. Those named in `answers` are answered at once, the others wait,
 * so that a test decides the order in which answers arrive.
 */
export function fakeMethods(answers: Record<string, unknown> = {}) {
  const requests: HeldCall[] = []
  fakeService((sent) => {
    const { promise, resolve } = deferred<unknown>()
    const body = sent.body as Record<string, unknown>
    requests.push({ ...sent, body, answer: resolve })
    const method = String(body.method)
    return Object.hasOwn(answers, method) ? answers[method] : promise
  })

  return {
    requests,
    answers,
    /** Returns the request at this place, counted from 0. */
    request(index: number): HeldCall {
      const found = requests[index]
      if (!found) throw new Error(`Only ${requests.length} requests were sent`)
      return found
    },
  }
}
