import type { RemoteMethod } from '../http/context'
import { Refusal } from '../http/refusal'
import { isStaff } from '../world/people'

/** The same methods, refused to everybody but the staff. */
export function staffOnly(methods: Record<string, RemoteMethod>): Record<string, RemoteMethod> {
  const guard =
    (method: RemoteMethod): RemoteMethod =>
    (call) => {
      if (!isStaff(call.user)) throw new Refusal(403, { message: 'This is for staff only.' })
      return method(call)
    }
  return Object.fromEntries(Object.entries(methods).map(([name, method]) => [name, guard(method)]))
}
