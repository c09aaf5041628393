import type { ValidationRule } from 'quasar'

export type FieldValues = Record<string, unknown>

interface FieldOption {
  label: string
  value: string | number | boolean | null
}

/** One control of a form or a filter bar, told as data. */
export interface Field {
  /** Where its value stands in the record. */
  name: string
  label: string
  kind?: 'text' | 'number' | 'select' | 'date' | 'time' | 'textarea' | 'password' | 'switch'
  options?: readonly FieldOption[]
  multiple?: boolean
  hint?: string
  /** Stands in the empty control. */
  placeholder?: string
  prefix?: string
  suffix?: string
  min?: number | string
  max?: number | string
  step?: number
  rules?: ValidationRule[]
  disable?: boolean
  clearable?: boolean
  /** Shown only while this holds. */
  when?: (values: FieldValues) => boolean
}

/** A field of a list's filters. */
export interface FilterField extends Field {
  /** What its tag says, unless that is the value's own text. */
  tag?: (value: unknown) => string
  /** Set fields of one group count as one filter. */
  group?: string
}

/** Options from their labels by value. */
export const choices = (labels: Record<string, string>) =>
  Object.entries(labels).map(([value, label]) => ({ value, label }))

/** No text, number or choice. `false` and 0 are values. */
export const isUnset = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

export const visibleFields = <F extends Field>(fields: readonly F[], values: FieldValues): F[] =>
  fields.filter((field) => field.when?.(values) ?? true)

/** What a field's value reads as: the labels of its options, else the value with its signs. */
export function fieldText(field: Field, value: unknown): string {
  if (field.kind === 'switch') return value ? 'Yes' : 'No'
  const labels = (Array.isArray(value) ? value : [value]).map(
    (one) => field.options?.find((option) => option.value === one)?.label ?? String(one),
  )
  return `${field.prefix ?? ''}${labels.join(', ')}${field.suffix ?? ''}`
}
