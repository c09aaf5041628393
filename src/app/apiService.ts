import type { AxiosInstance, AxiosRequestConfig } from 'axios'
import { ServiceFailure, accepted } from '@/shared/failures'
import type { AnswerOf, MethodOf, Resource } from '@/types/remote/contract'
import { AppConfig } from './config'
import { baseAddress, createClient, csrfAddress } from './http'
import type { CallArgs } from './remoteCall'

export interface CallOptions extends AxiosRequestConfig {
  /** The address is absolute and used as it is. */
  useFullUrl?: boolean
  /** Leaves the failure to the caller, without a line in the log. */
  skipErrorHandling?: boolean
}

/** What an answer's `data` holds; a body without it becomes it. */
type ResultIn<Body> = Body extends { data?: infer Result } ? Result : Body

/** An answer always has `data`: a body without it becomes that `data`. */
export interface ApiAnswer<T = unknown> {
  data: T
  [more: string]: unknown
}

function normalised<T>(body: unknown): ApiAnswer<T> {
  const hasData = typeof body === 'object' && body !== null && !Array.isArray(body) && 'data' in body
  return (hasData ? body : { data: body }) as ApiAnswer<T>
}

/**
 * Calls the service by paths below its base address and answers with bodies. A failure has a message to show,
 * and so has an answer that says `success: false`; a 401 is one like the others and signs nobody out.
 */
class ApiService {
  private httpClient?: AxiosInstance

  getBaseURL(): string {
    if (!AppConfig.apiUrl) console.warn('[API Utils] No AppConfig.apiUrl found, using fallback /api')
    return baseAddress()
  }

  getHttpClient(): AxiosInstance {
    if (this.httpClient) return this.httpClient
    const client = createClient({
      replaceBearer: true,
      endsSession: false,
      unexplained: 'An error occurred',
    })
    window.addEventListener('api-url-changed', () => {
      client.defaults.baseURL = this.getBaseURL()
      console.info('[API Service] Base URL updated to:', client.defaults.baseURL)
    })
    this.httpClient = client
    return client
  }

  getInstance(): AxiosInstance {
    return this.getHttpClient()
  }

  async request<T>(config: AxiosRequestConfig, options: CallOptions = {}): Promise<ApiAnswer<T>> {
    const { useFullUrl = false, skipErrorHandling = false, ...more } = options
    const request = { ...config, ...more, withCredentials: true, ...(useFullUrl && { baseURL: '' }) }
    try {
      const answer = await this.getHttpClient().request<unknown>(request)
      return normalised<T>(accepted(answer.data))
    } catch (error) {
      if (!skipErrorHandling && error instanceof ServiceFailure) {
        const { status, message, body, address } = error
        console.error('API Error:', { status, message, errors: body?.errors })
        console.error('Request URL:', address)
        console.error('Base URL:', this.getBaseURL())
        console.error('Full Error:', error)
      }
      throw error
    }
  }

  get<T>(url: string, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url, method: 'get' }, options)
  }

  post<T>(url: string, body?: unknown, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url, method: 'post', data: body }, options)
  }

  put<T>(url: string, body?: unknown, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url, method: 'put', data: body }, options)
  }

  patch<T>(url: string, body?: unknown, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url, method: 'patch', data: body }, options)
  }

  delete<T>(url: string, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url, method: 'delete' }, options)
  }

  /** A remote call: the arguments stand beside `method`; a method that wants them nested gets `{ data: { … } }`. */
  options<R extends Resource, M extends MethodOf<R>>(
    url: `/v1/${R}`,
    method: M,
    ...[body, config]: CallArgs<R, M>
  ): Promise<ApiAnswer<ResultIn<AnswerOf<R, M>>>> {
    return this.request({ ...config, url, method: 'options', data: { method, ...body } })
  }

  fullUrl<T>(url: string, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url }, { ...options, useFullUrl: true })
  }

  /** An address beside "/api" rather than below it. */
  buildUrl(path: string): string {
    return this.getBaseURL().replace(/\/api$/, '') + (path.startsWith('/') ? path : `/${path}`)
  }

  requestFullUrl<T>(path: string, config?: AxiosRequestConfig, options?: CallOptions) {
    return this.fullUrl<T>(this.buildUrl(path), config, options)
  }

  async getCsrfCookie(): Promise<void> {
    await this.fullUrl(csrfAddress())
  }
}

export const apiService = new ApiService()
