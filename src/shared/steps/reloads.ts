import { shallowReactive } from 'vue'

/** A load that others can wait for: what a step has changed is shown once it has succeeded. */
export interface Reload {
  /** So many times it has succeeded. */
  successes: number
  /** So many of its runs are under way. */
  running: number
  /** Nothing shows any more what it loads. */
  isGone: boolean
  again: () => Promise<unknown>
}

export interface AwaitedLoad {
  reload: Reload
  /** Its successes before it began. */
  before: number
}

let begun: Map<Reload, number> | undefined

/** The loads that begin at once while a step runs, whoever begins them: the screen, its store, or who heard an event. */
export function loadsBegunIn<T>(step: () => T): { result: T; loads: AwaitedLoad[] } {
  const outer = begun
  const own = new Map<Reload, number>()
  begun = own
  try {
    const result = step()
    return { result, loads: [...own].map(([reload, before]) => ({ reload, before })) }
  } finally {
    begun = outer
  }
}

/**
 * Makes of a load one that steps wait for. It answers `false` when it failed; `args` are those to repeat it by. What a
 * step asks for twice loads once.
 */
export function reloadable<Args extends unknown[], Answer>(
  load: (...args: Args) => Promise<Answer>,
  args: Args,
): { load: (...args: Args) => Promise<Answer>; reload: Reload } {
  const reload: Reload = shallowReactive({ successes: 0, running: 0, isGone: false, again: () => asked(...args) })
  let last: { step: typeof begun; answer: Promise<Answer> } | undefined

  function asked(...args: Args): Promise<Answer> {
    const step = begun
    if (step?.has(reload) && last?.step === step) return last.answer
    step?.set(reload, reload.successes)
    const answer = tracked(...args)
    last = step && { step, answer }
    return answer
  }

  async function tracked(...args: Args): Promise<Answer> {
    reload.running += 1
    try {
      // What a load asks for on its way is a part of it, and not waited for by itself.
      const answer = await loadsBegunIn(() => load(...args)).result
      if (answer !== false) reload.successes += 1
      return answer
    } finally {
      reload.running -= 1
    }
  }

  return { load: asked, reload }
}

/** Its screen has gone: what that showed may go, too, whoever still remembers the load. */
export function endReload(reload: Reload): void {
  reload.isGone = true
  reload.again = () => Promise.resolve(false)
}

/** Tells whether all have succeeded. */
export async function loadAgain(loads: readonly AwaitedLoad[]): Promise<boolean> {
  const answers = await Promise.all(loads.map(({ reload }) => reload.again()))
  return answers.every((answer) => answer !== false)
}
