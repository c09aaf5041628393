import axios, { type AxiosInstance, type AxiosRequestConfig } from 'axios'
import { LoggedFailure, accepted, failureBody, failureStatus } from '@/shared/failures'
import { AppConfig } from './config'
import { baseAddress, csrfAddress, prepareRequests } from './http'

export interface CallOptions extends AxiosRequestConfig {
  /** The address is absolute and used as it is. */
  useFullUrl?: boolean
  /** Leaves the failure to the caller, without a line in the log. */
  skipErrorHandling?: boolean
}

/** An answer always has `data`: a body without it becomes that `data`. */
export interface ApiAnswer<T = unknown> {
  data: T
  [more: string]: unknown
}

function normalised<T>(body: unknown): ApiAnswer<T> {
  const hasData = typeof body === 'object' && body !== null && !Array.isArray(body) && 'data' in body
  return (hasData ? body : { data: body }) as ApiAnswer<T>
}

function failureMessage(error: unknown): string {
  const message: unknown = failureBody(error)?.message
  if (typeof message === 'string') return message
  if (message !== undefined && message !== null) return JSON.stringify(message)
  // The HTTP client's own words only tell the status of an answer that has a body.
  const hasBody = axios.isAxiosError(error) && Boolean(error.response?.data)
  return (!hasBody && error instanceof Error && error.message) || 'An error occurred'
}

/**
 * Calls the service by paths below its base address and answers with bodies. A failure is a plain error with a message
 * to show, and so is an answer that says `success: false`; a 401 is one like the others and signs nobody out.
 */
class ApiService {
  private httpClient?: AxiosInstance

  getBaseURL(): string {
    if (!AppConfig.apiUrl) console.warn('[API Utils] No AppConfig.apiUrl found, using fallback /api')
    return baseAddress()
  }

  getHttpClient(): AxiosInstance {
    if (this.httpClient) return this.httpClient
    const client = axios.create({ baseURL: this.getBaseURL(), withCredentials: true, withXSRFToken: true })
    prepareRequests(client, { replaceBearer: true })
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
      const message = failureMessage(error)
      if (!skipErrorHandling) {
        console.error('API Error:', { status: failureStatus(error), message, errors: failureBody(error)?.errors })
        console.error('Request URL:', new LoggedFailure(error).address)
        console.error('Base URL:', this.getBaseURL())
        console.error('Full Error:', new LoggedFailure(error))
      }
      throw new Error(message)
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
  options<T>(url: string, method: string, args: object = {}, config: AxiosRequestConfig = {}, options?: CallOptions) {
    return this.request<T>({ ...config, url, method: 'options', data: { method, ...args } }, options)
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
