import type { AnswerOf, BodyOf, MethodOf, QueryOf, Resource } from '@/types/remote/contract'
import type { World } from '../world/world'
import type { Call } from './context'

type Every<T> = T extends unknown ? keyof T & string : never

/** The names of a method's arguments, nested under `data` or not. */
type KeysOf<Body> = Body extends { data: infer Nested }
  ? Every<Nested> | Exclude<keyof Body & string, 'data'>
  : Every<Body>

/** Whether a method takes its arguments under `data`, beside `method`, or either way. */
type FormOf<Body> = [Body] extends [never]
  ? 'flat'
  : [Body] extends [{ data: unknown }]
    ? 'nested'
    : [Extract<Body, { data: unknown }>] extends [never]
      ? 'flat'
      : 'either'

type Served<Body, Query, Answer> =
  | Record<FormOf<Body>, (call: Call<KeysOf<Body> | Every<NonNullable<Query>>>) => Answer | Promise<Answer>>
  /** Answers visitors too, before anybody has signed in. */
  | { open: (world: World) => Answer }

/**
 * The local service's answers to all methods of a resource, in the form and with the arguments that the client sends.
 */
export type Serves<R extends Resource, M extends MethodOf<R> = MethodOf<R>> = {
  [Name in M]: Served<BodyOf<R, Name>, QueryOf<R, Name>, AnswerOf<R, Name>>
}

/** A method as the server finds it by name, without its types. */
export type AnyServed = Partial<Record<'flat' | 'nested' | 'either', (call: Call) => unknown>> & {
  open?: (world: World) => unknown
}
