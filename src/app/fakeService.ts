import { AxiosError, type AxiosInstance, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'

/** A remote call as it would have left. */
interface FakeRequest {
  /** Path and query. */
  address: string
  body: Record<string, unknown>
  answer: (body: unknown) => void
  fail: (status: number, body?: unknown) => void
}

/**
 * For tests: takes the service's place behind an HTTP client. Methods named in `answers` are answered at once; the
 * others wait in `requests`, so that a test decides the order in which answers arrive.
 */
export function fakeService(client: AxiosInstance, answers: Record<string, unknown> = {}) {
  const requests: FakeRequest[] = []

  client.defaults.adapter = (config: InternalAxiosRequestConfig) =>
    new Promise<AxiosResponse>((resolve, reject) => {
      const { pathname, search } = new URL(client.getUri(config))
      const body = JSON.parse(String(config.data)) as Record<string, unknown>
      const response = (status: number, data: unknown) => ({ status, data, statusText: '', headers: {}, config })
      const request: FakeRequest = {
        address: pathname + search,
        body,
        answer: (data) => resolve(response(200, data)),
        fail: (status, data) =>
          reject(new AxiosError(`Status ${status}`, undefined, config, undefined, response(status, data))),
      }
      requests.push(request)
      const method = String(body.method)
      if (Object.hasOwn(answers, method)) request.answer(answers[method])
    })

  return {
    requests,
    answers,
    /** The request at this place, counted from the first. */
    request(index: number): FakeRequest {
      const found = requests[index]
      if (!found) throw new Error(`Only ${requests.length} requests were sent`)
      return found
    },
  }
}
