import type { AxiosRequestConfig } from 'axios'
import { noteSent } from '@/shared/forms/typing'
import { noteChange } from '@/shared/loads/sharedAnswers'
import type { AnswerAt, Path, PlacesIn, SentTo } from '@/types/remote/paths'
import { serviceAddress } from './config'
import { send } from './http'
import { isOnceOnly } from './onceOnly'

type Settings = Omit<AxiosRequestConfig, 'url' | 'method' | 'baseURL' | 'params' | 'data'>

/** The value for a `:name` in a path. A list fills it with several parts of the address. */
type Place = string | number | readonly string[]
type Places<Name extends string> = [Name] extends [never] ? unknown : { at: Record<Name, Place> }

type Carrier<P extends Path> = P extends `${'GET' | 'DELETE'} ${string}` ? 'query' : 'body'

type Sent<P extends Path> =
  SentTo<P> extends []
    ? unknown
    : undefined extends SentTo<P>[0]
      ? Partial<Record<Carrier<P>, SentTo<P>[0]>>
      : Record<Carrier<P>, SentTo<P>[0]>

/**
 * The request for a path: `at` for its `:names`, `query` or `body` for what is sent, and beside them the settings of
 * the request.
 */
export type PathRequest<P extends Path> = P extends Path ? Places<PlacesIn<P>> & Sent<P> & Settings : never

interface AnyRequest extends Settings {
  at?: Record<string, Place>
  query?: unknown
  body?: unknown
}

/**
 * Sends a request to an address of the service and returns the answer's body. An answer with `success: false` is a
 * failure.
 */
export function pathCall<P extends Path>(
  path: P,
  ...request: object extends PathRequest<P> ? [request?: PathRequest<P>] : [request: PathRequest<P>]
): Promise<AnswerAt<P>>
export async function pathCall(path: Path, { at = {}, query, body, ...settings }: AnyRequest = {}): Promise<unknown> {
  const [method, places = ''] = path.split(' ')
  const address = places.replace(/:(\w+)/g, (_, name: string) =>
    [at[name] ?? ''].flat().map(encodeURIComponent).join('/'),
  )
  const url = serviceAddress(`/api/v1${address}`)
  const isInAddress = method === 'GET' || method === 'DELETE'
  const sent = isInAddress ? { params: query } : { data: body ?? {} }
  try {
    const answer = await send<unknown>({ ...settings, method, url, ...sent, isOnceOnly: isOnceOnly(path) })
    if (method !== 'GET') noteSent(body, answer.data)
    return answer.data
  } finally {
    if (method !== 'GET') noteChange()
  }
}
