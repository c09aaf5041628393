interface Failure {
  status: number
  body?: unknown
}

/** Tells how the service is to misbehave. Names are those of remote methods, or paths such as "/v1/notifications". */
export interface Behaviour {
  /** Milliseconds before each answer. A map delays only the named methods and paths. */
  delay?: number | Record<string, number>
  fail?: Record<string, Failure>
}

export function misbehaviourFor(behaviour: Behaviour, method: string | null, path: string) {
  const { delay = 0, fail = {} } = behaviour
  const settingFor = <Value>(named: Record<string, Value>) => {
    const name = [method ?? '', path].find((name) => Object.hasOwn(named, name))
    return name === undefined ? undefined : named[name]
  }
  return { delay: typeof delay === 'number' ? delay : (settingFor(delay) ?? 0), failure: settingFor(fail) }
}
