import { answerData, remoteCall } from '@/app/remoteCall'
import { isRecord } from '@/shared/answers/rows'
import { isPeriod, isUsualDay } from '@/shared/formats/days'

type Id = number | string

export interface PickerOption {
  value: Id
  label: string
  caption: string
}

export interface BotOption extends PickerOption {
  userId: Id
}

export interface DeletionDates {
  mode: 'single' | 'range'
  singleDate: string
  startDate: string
  endDate: string
}

/** The picked ids, or "all" where "Select All" was pressed: ids that happen to be all there are stay ids. */
export type Picked = Id[] | 'all'

interface DeletionRequest {
  dateRange: { singleDate: string } | { startDate: string; endDate: string }
  userIds: Picked
  botIds: Picked
}

export type DeletionResult = Record<string, unknown> & { message?: string }

const isId = (value: unknown): value is Id => typeof value === 'number' || (typeof value === 'string' && value !== '')
const idOf = (...values: unknown[]): Id => values.find(isId) ?? 0
const textOf = (...values: unknown[]) =>
  values.find((value): value is string => typeof value === 'string' && value !== '')

/** Loads all bots. An unreadable answer is a failure: read as "there are none", it would hide whose data is deleted. */
export async function fetchBots(): Promise<BotOption[]> {
  const bots = answerData<unknown>(await remoteCall('admin', 'adminBotsList', { per_page: 10_000 }))
  if (!Array.isArray(bots)) throw new Error('The answer holds no list of bots')
  return bots.filter(isRecord).map((bot) => {
    const owner = isRecord(bot.user) ? bot.user : {}
    const value = idOf(bot.id)
    const userId = idOf(bot.userId, bot.user_id, owner.id)
    const caption = textOf(bot.userName, owner.name) ?? `User #${userId}`
    return { value, label: textOf(bot.name) ?? `Bot #${value}`, caption, userId }
  })
}

/** Finds the bots of these users. Ids come as numbers or as texts. */
export function botsOfUsers(bots: BotOption[], userIds: Id[]): BotOption[] {
  const owners = new Set(userIds.map(String))
  return bots.filter(({ userId }) => userId && owners.has(String(userId)))
}

/** Returns the days to delete, or null until they are given in full and in order. */
export function dateRangeOf({ mode, singleDate, startDate, endDate }: DeletionDates) {
  if (mode === 'single') return isUsualDay(singleDate) ? { singleDate } : null
  return isPeriod(startDate, endDate) ? { startDate, endDate } : null
}

/** In milliseconds. A year of everybody's trades takes its time. */
const LONGEST_DELETION = 300_000

export async function deleteTradesAndBotData(request: DeletionRequest): Promise<DeletionResult> {
  const body = { ...request, confirmation: true } as const
  const answer = await remoteCall('admin', 'deleteTradesAndBotData', body, { timeout: LONGEST_DELETION })
  const result = isRecord(answer) ? (answer.data ?? answer) : answer
  if (!isRecord(result)) return {}
  if (result.error) throw new Error(textOf(result.error) ?? textOf(result.message) ?? 'Failed to delete data')
  return result
}
