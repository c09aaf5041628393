import { chance, pick } from './random'

const CITIES = [
  ['Mumbai', 'Maharashtra', 18],
  ['Delhi', 'Delhi', 14],
  ['Bengaluru', 'Karnataka', 14],
  ['Hyderabad', 'Telangana', 10],
  ['Ahmedabad', 'Gujarat', 9],
  ['Pune', 'Maharashtra', 8],
  ['Chennai', 'Tamil Nadu', 8],
  ['Kolkata', 'West Bengal', 6],
  ['Surat', 'Gujarat', 5],
  ['Jaipur', 'Rajasthan', 4],
  ['Kochi', 'Kerala', 3],
  ['Lucknow', 'Uttar Pradesh', 3],
  ['Indore', 'Madhya Pradesh', 2],
  ['Nagpur', 'Maharashtra', 2],
] as const

/** Each city as many times as its weight says, so that a random choice finds large cities more often. */
const DRAWN = CITIES.flatMap(([city, state, weight]) => Array.from({ length: weight }, () => ({ city, state })))

/** The city where a person lives. */
export const placeOf = (seed: number, id: number) => pick(chance(seed, id, 200), DRAWN)
