import { createEventHook } from '@vueuse/core'
import type { AxiosRequestConfig } from 'axios'
import { accepted } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { noteSent } from '@/shared/forms/typing'
import { noteChange } from '@/shared/loads/sharedAnswers'
import type { Data } from '@/types/remote/answers'
import type { AnswerOf, BodyOf, MethodOf, QueryOf, Resource, SentOf } from '@/types/remote/contract'
import { serviceAddress } from './config'
import { send } from './http'
import { isOnceOnly } from './onceOnly'

const ended = createEventHook<string>()

/**
 * Registers a listener for the method of each call that has ended, also of one without an answer: it may have been
 * carried out.
 */
export const onRemoteCallEnd = ended.on

/** Matches the names of methods that only read. Any other call may have changed something. */
const READS = /^get[A-Z]|List$/

type CallConfig<Query> = Omit<AxiosRequestConfig, 'params'> & { params?: Query }

/**
 * The arguments after a method's name in a call: its body, unless nothing travels with it, and the settings of the
 * request.
 */
export type CallArgs<R extends Resource, M extends MethodOf<R>> =
  SentOf<R, M> extends []
    ? [body?: Record<string, never>, config?: CallConfig<undefined>]
    : undefined extends SentOf<R, M>[0]
      ? [body?: BodyOf<R, M>, config?: CallConfig<QueryOf<R, M>>]
      : [body: BodyOf<R, M>, config?: CallConfig<QueryOf<R, M>>]

/** Calls a method of the service and returns the whole answer body. An answer with `success: false` is a failure. */
export async function remoteCall<R extends Resource, M extends MethodOf<R>>(
  resource: R,
  method: M,
  ...args: CallArgs<R, M>
): Promise<AnswerOf<R, M>> {
  return accepted(await remoteAnswer(resource, method, ...args))
}

/** Like `remoteCall`, for callers that take a refusal as an answer as well. */
export async function remoteAnswer<R extends Resource, M extends MethodOf<R>>(
  resource: R,
  method: M,
  ...[body, config]: CallArgs<R, M>
): Promise<AnswerOf<R, M>> {
  try {
    const answer = await send<AnswerOf<R, M>>({
      ...config,
      url: serviceAddress(`/api/v1/${resource}`),
      method: 'post',
      data: { method, ...body },
      takesRefusal: true,
      isOnceOnly: isOnceOnly(method, body),
    })
    if (!READS.test(method)) noteSent(body, answer.data)
    return answer.data
  } finally {
    if (!READS.test(method)) noteChange()
    void ended.trigger(method)
  }
}

type ResultIn<Body> = Body extends { data?: infer Result } ? Result : Body

/** Returns an answer's `data`, whatever it holds, or the answer itself if it has no `data`. */
export function resultOf<Body>(body: Body): ResultIn<Body> {
  const hasData = typeof body === 'object' && body !== null && !Array.isArray(body) && 'data' in body
  return (hasData ? body.data : body) as ResultIn<Body>
}

/** An answer body that holds a result: in its inner `data`, in its `data`, or as the body itself. */
type Holding<Result> = Result | Data<Result | Data<Result>>

/** Returns what an answer body holds: its inner `data` first, then its `data`, then the body itself. */
export function answerData<Result>(body: Holding<Result>): Result | undefined {
  const outer = dataOf(body)
  return (outer === undefined ? body : (dataOf(outer) ?? outer)) as Result
}

/**
 * Like `answerData`, for a record. An empty answer gives an empty record. A text is no answer, but a page from a proxy
 * or network on the way.
 */
export function answerFields<Result extends object>(body: Holding<Result>): Partial<Result> {
  const answer = answerData<Partial<Result> | string | null>(body)
  if (typeof answer !== 'string') return answer ?? {}
  if (answer) throw new Error('The service sent a page instead of an answer')
  return {}
}

function dataOf(value: unknown): unknown {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined
  return (value as { data?: unknown }).data ?? undefined
}

/** Returns the rows of an answer, or none if it holds no list. */
export const answerRows = <Row extends object>(body: Data<readonly Row[]>): Row[] => recordsOf(answerData(body))
