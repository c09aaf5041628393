import { answerData, remoteCall } from '@/app/remoteCall'
import { isPeriod, isUsualDay } from '@/shared/days'
import { isRecord } from '@/shared/storedJson'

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

interface DeletionRequest {
  dateRange: { singleDate: string } | { startDate: string; endDate: string }
  userIds: Id[] | 'all'
  botIds: Id[] | 'all'
}

export type DeletionResult = Record<string, unknown> & { message?: string }

/** An unreadable answer is a failure: read as "there are none", it would let everything be deleted. */
async function listOf(method: 'userList' | 'adminBotsList', per_page: number): Promise<Record<string, unknown>[]> {
  const list = answerData<unknown>(await remoteCall('admin', method, { per_page }))
  if (!Array.isArray(list)) throw new Error(`${method} answered without a list`)
  return list.filter(isRecord)
}

const isId = (value: unknown): value is Id => typeof value === 'number' || (typeof value === 'string' && value !== '')
const idOf = (...values: unknown[]): Id => values.find(isId) ?? 0
const textOf = (...values: unknown[]) =>
  values.find((value): value is string => typeof value === 'string' && value !== '')

export async function fetchUsers(): Promise<PickerOption[]> {
  const users = await listOf('userList', 1000)
  return users.map(({ id, name, email }) => {
    const value = idOf(id)
    return { value, label: textOf(name) ?? `User #${value}`, caption: textOf(email) ?? '' }
  })
}

export async function fetchBots(): Promise<BotOption[]> {
  const bots = await listOf('adminBotsList', 10_000)
  return bots.map((bot) => {
    const owner = isRecord(bot.user) ? bot.user : {}
    const value = idOf(bot.id)
    const userId = idOf(bot.userId, bot.user_id, owner.id)
    const caption = textOf(bot.userName, owner.name) ?? `User #${userId}`
    return { value, label: textOf(bot.name) ?? `Bot #${value}`, caption, userId }
  })
}

/** Ids come as numbers or as texts. */
export function botsOfUsers(bots: BotOption[], userIds: Id[]): BotOption[] {
  const owners = new Set(userIds.map(String))
  return bots.filter(({ userId }) => userId && owners.has(String(userId)))
}

/** Nothing picked, or everything there is, travels as "all". The list may hold others by now than when it was picked from. */
export function scopeOf(picked: Id[], options: PickerOption[]): Id[] | 'all' {
  const isAll = picked.length === options.length && options.every(({ value }) => picked.includes(value))
  return !picked.length || isAll ? 'all' : picked
}

/** The days to delete, once they are given in full and in order. */
export function dateRangeOf({ mode, singleDate, startDate, endDate }: DeletionDates) {
  if (mode === 'single') return isUsualDay(singleDate) ? { singleDate } : null
  return isPeriod(startDate, endDate) ? { startDate, endDate } : null
}

/** A year of everybody's trades takes its time. */
const LONGEST_DELETION = 300_000

export async function deleteTradesAndBotData(request: DeletionRequest): Promise<DeletionResult> {
  const body = { ...request, confirmation: true } as const
  const answer = await remoteCall('admin', 'deleteTradesAndBotData', body, { timeout: LONGEST_DELETION })
  const result = isRecord(answer) ? (answer.data ?? answer) : answer
  if (!isRecord(result)) return {}
  if (result.error) throw new Error(textOf(result.error) ?? textOf(result.message) ?? 'Failed to delete data')
  return result
}
