import type { ValidationRule } from 'quasar'

export type FieldValues = Record<string, unknown>

export interface FieldOption<Value = unknown> {
  label: string
  value: Value
}

/** One of many, found by typing. */
export interface SearchOption<Value = unknown> extends FieldOption<Value> {
  /** An address or a number: it tells this one apart from others of its name. */
  caption?: string
  /** Further words that find it. */
  words?: string
  /** What is written of it among several chosen ones, unless that is the label. */
  short?: string
}

/** What a choice among several adds to the value. */
type OneOf<Value> = Value extends readonly (infer One)[] ? One : Value

/** One control of a form or a filter bar, told as data. */
export interface Field<Name extends string = string, Value = unknown> {
  /** Where its value stands in the record. */
  name: Name
  label: string
  /** Unless told, one with options is a select and any other a text. */
  kind?: 'text' | 'email' | 'search' | 'number' | 'select' | 'date' | 'time' | 'textarea' | 'password' | 'switch'
  options?: readonly FieldOption<OneOf<Value> | null>[]
  /** Choices that the service is asked for, by what is typed; among them has to be the one that is chosen. */
  search?(text: string, chosen?: Value | null): Promise<readonly SearchOption<Value>[]>
  /** How long typing has to rest before that, in milliseconds. */
  searchRest?: number
  /** The first choice, which stands for no restriction. It names the control too, in place of the label. */
  all?: string
  /** Its content tells what it is, so that the label is only read out. */
  unlabelled?: boolean
  multiple?: boolean
  /** Shows each of several choices by itself. */
  chips?: boolean
  hint?: string
  /** Told to who points at it. */
  tip?: string
  /** Before the value. */
  icon?: string
  /** Typed to the letter: nothing offers capitals, spellings or earlier entries. */
  exact?: boolean
  /** Stands in the empty control. */
  placeholder?: string
  prefix?: string
  suffix?: string
  min?: number | string
  /** Of a text, its greatest length. */
  max?: number | string
  step?: number
  /** Tells how many characters have been typed, out of `max`. */
  counter?: boolean
  /** Of a text of several lines, its height; without it, the text's own. */
  rows?: number
  rules?: ValidationRule[]
  disable?: boolean
  /** Shown to be read and selected. */
  readonly?: boolean
  clearable?: boolean
  /** Takes the room of two. */
  wide?: boolean
  /** Stands in one row with the next one, as the two ends of a period do. */
  paired?: boolean
  /** Shown only while this holds. */
  when?: (values: FieldValues) => boolean
}

interface Filter<Name extends string, Value> extends Field<Name, Value> {
  /** Its value until somebody chooses, and again after clearing. */
  initial?: Value
  /** What its tag says, unless that is the value's own text. */
  tag?(value: Value): string
  /** Filters that its tag speaks for as well, and that go with it. */
  clears?: readonly string[]
  /** Set fields of one group count as one filter. */
  group?: string
  /** `false` for what restricts nothing, as an order does: it has no tag and is not counted as set. */
  counts?: boolean
  /** How long typing has to rest before the list loads, in milliseconds. An emptied field loads at once. */
  wait?: number
  /** Other filters lead back to the first page. */
  keepsPage?: boolean
  /** Waits for the next load, which the bar then offers as "Filter". */
  onDemand?: boolean
  /**
   * Its part in the address: read when the screen opens, followed as well while the screen is shown, or written too
   * whenever it changes.
   */
  address?: 'read' | 'followed' | 'written'
  /** Its name there, unless that is its own. */
  addressKey?: string
  /** What a switch is on by there, beside "1". */
  addressOn?: string
}

/** A filter of a list. Its name is the key that the request has for it, and its choices are values of that key. */
export type FilterField<Values = FieldValues> = {
  [Name in keyof Values & string]-?: Filter<Name, Exclude<Values[Name], null | undefined>>
}[keyof Values & string]

/** Options from their labels by value. */
export const choices = <Value extends string>(labels: Record<Value, string>) =>
  Object.entries<string>(labels).map(([value, label]) => ({ value: value as Value, label }))

export const kindOf = ({ kind, options, search }: Field) => kind ?? (options || search ? 'select' : 'text')

/** No text, number or choice. `false` and 0 are values. */
export const isUnset = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

/** Whether a filter restricts nothing. A number that can't be read doesn't either: its field asks for another. */
export const isIdleFilter = (value: unknown) => isUnset(value) || Number.isNaN(value)

export const noLongerOffered = (name: string) => `${name} (no longer offered)`

/** What is chosen stays among the options, whatever the service offers by now: only what is seen can be taken off. */
export function withChosen(options: readonly FieldOption[], value: unknown): FieldOption[] {
  const gone = (isUnset(value) ? [] : [value].flat()).filter((one) => !options.some((option) => option.value === one))
  const labelOf = (one: unknown) => {
    if (typeof one === 'number') return `#${one}`
    return options.length ? noLongerOffered(String(one)) : String(one)
  }
  return [...options, ...gone.map((one) => ({ value: one, label: labelOf(one) }))]
}

export const visibleFields = <F extends Field>(fields: readonly F[], values: FieldValues): F[] =>
  fields.filter((field) => field.when?.(values) ?? true)

/** The fields that restrict what is shown. */
export const setFilters = (fields: readonly FilterField[], values: FieldValues) =>
  visibleFields(fields, values).filter(({ name, counts }) => counts !== false && !isIdleFilter(values[name]))

/** What a field's value reads as: the labels of its options, else the value with its signs. */
export function fieldText(field: Field, value: unknown): string {
  if (field.kind === 'switch') return value ? 'Yes' : 'No'
  const labels = (Array.isArray(value) ? value : [value]).map(
    (one) => field.options?.find((option) => option.value === one)?.label ?? String(one),
  )
  return `${field.prefix ?? ''}${labels.join(', ')}${field.suffix ?? ''}`
}
