import { isUnset, type Field, type FieldValues } from '@/shared/forms/fields'
import { DEFAULT_MODEL } from './formats'

export const modelFields: readonly Field[] = [
  { name: 'models', label: 'Models', placeholder: DEFAULT_MODEL },
  { name: 'max_retries', label: 'Max Retries', kind: 'number', min: 1, max: 10 },
]

export const usualModels = { models: DEFAULT_MODEL, max_retries: 3 }

/** Picks those of the named fields that are filled. */
export const filled = (form: FieldValues, names: readonly string[]): FieldValues =>
  Object.fromEntries(names.flatMap((name) => (isUnset(form[name]) ? [] : [[name, form[name]]])))
