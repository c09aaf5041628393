import { tryOnScopeDispose } from '@vueuse/core'
import { computed, shallowRef } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import type { LoadContext } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import type { TradeSummary } from '@/types/platform'
import type { Data } from '@/types/remote/answers'
import { useFigures, type Figures } from './useFigures'

/** An answer as a dashboard knows it: any member may be missing. */
export type Known<Answer> = Partial<Answer>

interface PartOptions<Answer> {
  /** The part is loaded again whenever this value changes. */
  choice?: () => unknown
  /** Tells from the newest summary whether the part is needed. If not, it isn't asked for. */
  when?: (summary: Known<TradeSummary>) => boolean
  /** Merges an answer into the figures that are held. */
  read?: (answer: Known<Answer>, held: Known<Answer> | null) => Known<Answer>
}

/** For figures that depend on no period or filter. */
export const noChoice = () => null

/** Reads the members of an answer. Those sent as null count as left out. */
export function knownFields<Answer extends object>(body: Data<Answer>): Known<Answer> {
  const fields = answerFields(body)
  for (const name in fields) if (fields[name] === null) Reflect.deleteProperty(fields, name)
  return fields
}

export const isEmpty = (answer: object) => !Object.keys(answer).length

/**
 * Loads the service's summary. An empty answer changes nothing, and one without counts of the bots leaves the held
 * ones.
 */
export async function fetchTradeSummary(held: Known<TradeSummary> | null): Promise<Known<TradeSummary> | null> {
  const answer = knownFields(await remoteCall('admin', 'systemTradeSummary'))
  if (isEmpty(answer)) return held
  const { botBreakdown } = answer
  return { ...answer, botBreakdown: isRecord(botBreakdown) ? botBreakdown : held?.botBreakdown }
}

/**
 * A dashboard's figures: the service's summary first, then its parts side by side, each of which may fail by itself.
 */
export function usePlatformSummary(label: string) {
  const parts: { figures: Figures<object>; when: (summary: Known<TradeSummary>) => boolean }[] = []
  const loadedAt = shallowRef<Date>()
  /** The load of the parts that followed the newest summary. */
  const round = shallowRef<Promise<void>>()
  /** The last such load that has ended. While `round` is a newer one, the dashboard is busy. */
  const finished = shallowRef<Promise<void>>()
  let asked: Figures<object>[] = []
  let gone = false
  tryOnScopeDispose(() => {
    gone = true
  })

  const summary = useFigures<Known<TradeSummary>>(noChoice, fetchSummary, {
    report: 'notice',
    label,
    failureText: always('Failed to load dashboard'),
  })

  async function fetchSummary({ isWanted }: LoadContext): Promise<Known<TradeSummary> | null> {
    const answer = await fetchTradeSummary(summary.data)
    if (answer && answer !== summary.data && isWanted()) {
      const own = loadParts(answer)
      round.value = own
      void own.then(() => {
        if (round.value === own) finished.value = own
      })
    }
    return answer
  }

  /** Adds a part. `name` says in the log what could not be loaded. */
  function part<Answer extends object>(
    name: string,
    fetcher: () => Promise<Data<Answer>>,
    { choice = noChoice, when = () => true, read = (answer) => answer }: PartOptions<Answer> = {},
  ): Figures<Known<Answer>> {
    const figures: Figures<Known<Answer>> = useFigures<Known<Answer>>(
      choice,
      async () => read(knownFields(await fetcher()), figures.data),
      { immediate: false, label: `Failed to load ${name}` },
    )
    parts.push({ figures, when })
    return figures
  }

  async function loadParts(answer: Known<TradeSummary>): Promise<void> {
    asked = parts.filter(({ when }) => when(answer)).map(({ figures }) => figures)
    await Promise.all(asked.map((figures) => figures.load()))
    loadedAt.value = new Date()
  }

  async function refresh(): Promise<void> {
    const before = round.value
    if (!(await summary.load()) || round.value === before) return
    await round.value
    if (gone) return
    const failed = asked.filter((figures) => figures.failed).length
    if (failed) notify('negative', `${failed} of ${asked.length} parts could not be refreshed`)
    else notify('positive', 'Dashboard refreshed', { timeout: 1500 })
  }

  const busy = computed(() => summary.loading || round.value !== finished.value)
  return { summary, part, loadedAt, busy, refresh }
}
