import type { MiddlewareHandler } from 'hono'
import { callOf, type Call, type Env } from '../http/context'
import { Refusal } from '../http/refusal'
import type { AnyServed } from '../http/serves'
import { isStaff } from '../world/people'

type Run = (call: Call) => unknown

export function checkStaff({ user }: Call): void {
  if (!isStaff(user)) throw new Refusal(403, { message: 'This is for staff only.' })
}

const guarded =
  (run: Run): Run =>
  (call) => {
    checkStaff(call)
    return run(call)
  }

/** Makes methods refuse everybody but the staff. */
export function staffOnly<Methods extends Record<string, AnyServed>>(methods: Methods): Methods {
  const entries = Object.entries(methods).map(([name, served]) => [
    name,
    Object.fromEntries(Object.entries(served).map(([form, run]) => [form, guarded(run as Run)])),
  ])
  return Object.fromEntries(entries) as Methods
}

/** Refuses everybody but the staff, for routes outside the remote methods. */
export const forStaff: MiddlewareHandler<Env> = async (context, next) => {
  checkStaff(callOf(context))
  await next()
}
