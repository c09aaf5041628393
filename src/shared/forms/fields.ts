import type { ValidationRule } from 'quasar'

export type FieldValues = Record<string, unknown>

export interface FieldOption<Value = unknown> {
  label: string
  value: Value
}

/** A choice among many, found by typing. */
export interface SearchOption<Value = unknown> extends FieldOption<Value> {
  /** An address or a number that tells this choice apart from others of its name. */
  caption?: string
  /** Further words by which the choice is found. */
  words?: string
  /** Takes the place of the label where several choices stand side by side. */
  short?: string
}

/** The value of one option, where the field's value may be a list of several. */
type OneOf<Value> = Value extends readonly (infer One)[] ? One : Value

/** One control of a form or a filter bar, described as data. */
export interface Field<Name extends string = string, Value = unknown> {
  /** The member of the record that holds the field's value. */
  name: Name
  label: string
  /**
   * By default a field with options is a select and any other a text. A `secret` is hidden: a key, or somebody else's
   * password.
   */
  kind?: 'text' | 'email' | 'search' | 'number' | 'select' | 'date' | 'time' | 'textarea' | 'secret' | 'switch'
  options?: readonly FieldOption<OneOf<Value> | null>[]
  /** Asks the service for choices that fit the typed text. They have to include the chosen one. */
  search?(text: string, chosen?: Value | null): Promise<readonly SearchOption<Value>[]>
  /** How long typing has to rest before `search` is called, in milliseconds. */
  searchRest?: number
  /** The text of the first choice, which stands for no restriction. It takes the place of the label too. */
  all?: string
  /** The label is only read out, since the content of the control tells its purpose. */
  unlabelled?: boolean
  multiple?: boolean
  /** Shows each of several choices as a chip. */
  chips?: boolean
  hint?: string
  /** The tooltip. */
  tip?: string
  /** Stands before the value. */
  icon?: string
  /** For values typed to the letter: the browser offers no capitals, corrections or earlier entries. */
  exact?: boolean
  /** Stands in the empty control. */
  placeholder?: string
  prefix?: string
  suffix?: string
  min?: number | string
  /** Of a text, the greatest length. */
  max?: number | string
  step?: number
  /** Shows how many characters of `max` have been typed. */
  counter?: boolean
  /** Height of a text of several lines; by default it grows with the text. */
  rows?: number
  rules?: ValidationRule[]
  disable?: boolean
  /** Can be read and selected, but not changed. */
  readonly?: boolean
  clearable?: boolean
  /** Takes the width of two fields. */
  wide?: boolean
  /** Stands in one row with the next field, as the two ends of a period do. */
  paired?: boolean
  /** The field is shown only while this holds. */
  when?: (values: FieldValues) => boolean
}

interface Filter<Name extends string, Value> extends Field<Name, Value> {
  /** The value until somebody chooses, and again after clearing. */
  initial?: Value
  /** The text of the filter's tag, unless the value's own text will do. */
  tag?(value: Value): string
  /** Other filters that the tag speaks for: they are cleared with this one. */
  clears?: readonly string[]
  /** What removing the tag does, where it is more than to clear filters. */
  lift?(value: Value): void
  /** Other filters that a new choice here takes off, since only the last choice among them counts. */
  replaces?: readonly string[]
  /** Set fields of one group count as one filter. */
  group?: string
  /** `false` for a field that restricts nothing, as an order: it has no tag and isn't counted among the set filters. */
  counts?: boolean
  /** How long typing has to rest before the list loads, in milliseconds. An emptied field loads the list at once. */
  wait?: number
  /** Whether a change keeps the list's page. By default it leads back to the first one. */
  keepsPage?: boolean
  /** A change waits for the next load, which the filter bar then offers as "Filter". */
  onDemand?: boolean
  /**
   * How the page's address names the filter: it is only read when the screen opens, also followed while the screen is
   * shown, or also written whenever the filter changes.
   */
  address?: 'read' | 'followed' | 'written'
  /** The filter's name in the address, unless that is `name`. */
  addressKey?: string
  /** A text in the address that turns a switch on, beside "1". */
  addressOn?: string
}

/** A filter of a list. Its name is its key in the request, and its choices are values of that key. */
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

/**
 * Whether a number field holds a text that is no number, as "50-"; its value is NaN then. Where no `QForm` holds it
 * back, the request would say "no number" instead.
 */
export const hasSlip = (values: object) => Object.values(values).some((value) => Number.isNaN(value))

/** Whether a filter restricts nothing. A number that can't be read doesn't either: its field asks for another. */
export const isIdleFilter = (value: unknown) => isUnset(value) || Number.isNaN(value)

export const noLongerOffered = (name: string) => `${name} (no longer offered)`

/**
 * Keeps a chosen value among the options, even if the service no longer offers it: only a visible choice can be undone.
 */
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

/** The filters that are set and restrict the list. */
export const filtersInUse = (fields: readonly FilterField[], values: FieldValues) =>
  visibleFields(fields, values).filter(({ name, counts }) => counts !== false && !isIdleFilter(values[name]))

/**
 * The text that shows a field's value: the labels of the chosen options, or the value itself, with prefix and suffix.
 */
export function fieldText(field: Field, value: unknown): string {
  if (field.kind === 'switch') return value ? 'Yes' : 'No'
  const labels = (Array.isArray(value) ? value : [value]).map(
    (one) => field.options?.find((option) => option.value === one)?.label ?? String(one),
  )
  return `${field.prefix ?? ''}${labels.join(', ')}${field.suffix ?? ''}`
}
