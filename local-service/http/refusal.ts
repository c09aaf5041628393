import type { ApiError } from '@/types/api'

/** Thrown by a method that refuses a request. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: ApiError,
  ) {
    super(body.message)
  }
}

export const notFound = (what: string) => new Refusal(404, { message: `${what} not found` })

/** Refuses the request if any field has a problem. Each text stands under the name of its field; false means none. */
export function check(problems: Record<string, string | false>): void {
  const errors = Object.fromEntries(
    Object.entries(problems).flatMap(([field, text]) => (text ? [[field, [text]]] : [])),
  )
  const message = Object.values(errors)[0]?.[0]
  if (message) throw new Refusal(422, { message, errors })
}
