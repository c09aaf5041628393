import { until } from '@vueuse/core'
import { shallowReactive } from 'vue'

/** A load that steps can wait for: once it has succeeded, the screen shows what the step has changed. */
export interface Reload {
  /** How often the load has succeeded. */
  successes: number
  /** How many runs are under way. */
  running: number
  /** Whether the screen that shows the data has gone. */
  isGone: boolean
  again: () => Promise<unknown>
}

export interface AwaitedLoad {
  reload: Reload
  /** How often the load had succeeded before the awaited run began. */
  before: number
}

/** Whether the load has succeeded since somebody began to wait for it, by whichever run. */
export const hasSucceeded = ({ reload, before }: AwaitedLoad) => reload.successes > before

export interface BegunLoads<T = unknown> {
  /** What the step that began the loads has returned. */
  result: T
  loads: AwaitedLoad[]
}

/** The loads that the present step has begun, with their former successes; undefined while no step runs. */
let begun: Map<Reload, number> | undefined

/**
 * Runs a step and tells which loads began before its first pause, whoever began them: the screen, its store, or the
 * listener to an event.
 */
export function loadsBegunIn<T>(step: () => T): BegunLoads<T> {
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
 * Waits for loads that a step has begun, and tells whether they have succeeded. The user or a timer may begin the same
 * load anew meanwhile, and overtake the awaited run: then the newer one decides.
 */
export async function outcomeOf({ result, loads }: BegunLoads): Promise<boolean> {
  if ((await result) !== false) return true
  await until(() => loads.some(({ reload }) => reload.running > 0)).toBe(false)
  return loads.length > 0 && loads.every(hasSucceeded)
}

/**
 * Lets steps wait for a load. The load answers `false` when it has failed. `again` repeats it with `args`. If one step
 * asks for the same load twice, it runs once.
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
      // Loads that begin inside this one are a part of it: no step waits for them by themselves.
      const answer = await loadsBegunIn(() => load(...args)).result
      if (answer !== false) reload.successes += 1
      return answer
    } finally {
      reload.running -= 1
    }
  }

  return { load: asked, reload }
}

/** Tells steps that the load's screen has gone, and lets go of what `again` keeps alive. */
export function endReload(reload: Reload): void {
  reload.isGone = true
  reload.again = () => Promise.resolve(false)
}

/** Repeats the loads. Tells whether all have succeeded. */
export async function loadAgain(loads: readonly AwaitedLoad[]): Promise<boolean> {
  const answers = await Promise.all(loads.map(({ reload }) => reload.again()))
  return answers.every((answer) => answer !== false)
}
