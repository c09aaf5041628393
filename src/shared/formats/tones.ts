import { toNumber } from './formatters'

/** The meaning of a colour. Each tone is a class of the theme, too. */
export type Tone = 'profit' | 'loss' | 'warn' | 'info' | 'accent' | 'neutral'

/** Profit above zero, loss below. Zero and a missing value are neutral. */
export function toneOf(value: unknown): Tone {
  const amount = toNumber(value)
  if (amount === 0) return 'neutral'
  return amount > 0 ? 'profit' : 'loss'
}

/** Like `toneOf`, for an amount written in whole rupees: if it is written as 0, it has no colour. */
export const wholeTone = (value: unknown): Tone => toneOf(Math.abs(toNumber(value)) < 0.5 ? 0 : value)

/** Loss below zero, profit otherwise, also for zero and a missing amount. */
export const signTone = (value: unknown): Tone => (toNumber(value) < 0 ? 'loss' : 'profit')

/** Like `signTone`, but neutral for a missing amount. */
export const knownTone = (value: unknown): Tone => (Number.isNaN(toNumber(value, NaN)) ? 'neutral' : signTone(value))

/** Like `signTone`, for an amount written in whole rupees. */
export const wholeSignTone = (value: unknown): Tone => (wholeTone(value) === 'loss' ? 'loss' : 'profit')

/** A win rate is good from half of the trades up. */
export const rateTone = (value: unknown): Tone => (toNumber(value) >= 50 ? 'profit' : 'loss')

/** The grade of the first step that the value reaches; steps run from the highest to the lowest. */
export function gradeOf<Grade>(value: unknown, steps: readonly (readonly [from: number, grade: Grade])[]) {
  const amount = toNumber(value, NaN)
  return steps.find(([from]) => amount >= from)?.[1]
}
