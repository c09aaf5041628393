import { dayNumber, holidayOn, shortDate, weekday } from './calendar'
import { INDICES, type Index } from './indices'

export interface Contract {
  id: number
  index: Index
  strike: number
  type: 'CE' | 'PE'
  expiryDay: number
}

/** The number of 1 January 2020. No contract expires earlier. */
const FIRST_DAY = 18_262
/** The ids of a series leave room for this many strikes. */
const STRIKES = 4_000

/** Makes a contract. Its id follows from its terms, so contracts need no list. */
export function createContract(index: Index, strike: number, type: 'CE' | 'PE', expiryDay: number): Contract {
  const series = (expiryDay - FIRST_DAY) * INDICES.length + INDICES.indexOf(index)
  const id = (series * STRIKES + strike / index.strikeStep) * 2 + (type === 'CE' ? 0 : 1)
  return { id, index, strike, type, expiryDay }
}

/** Makes the contract that has this id. */
export function contractWith(id: number): Contract | undefined {
  const place = Math.floor(id / 2)
  const series = Math.floor(place / STRIKES)
  const index = INDICES[series % INDICES.length]
  if (!index || id <= 0) return undefined
  const expiryDay = FIRST_DAY + Math.floor(series / INDICES.length)
  return createContract(index, (place % STRIKES) * index.strikeStep, id % 2 ? 'PE' : 'CE', expiryDay)
}

export function expiryFor(index: Index, time: number): number {
  const today = dayNumber(time)
  const day = today + ((index.expiresOn - weekday(today) + 7) % 7)
  // Options that would expire on a holiday expire on the day before.
  return holidayOn(day) && day > today ? day - 1 : day
}

export function contractName({ index, strike, type, expiryDay }: Contract): string {
  return `${index.symbol} ${strike} ${type} ${shortDate(expiryDay).toUpperCase()}`
}
