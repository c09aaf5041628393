import type { SearchOption } from '@/shared/forms/fields'

const numberOf = (value: unknown) => (typeof value === 'number' ? `#${value}` : String(value))

/** Stands for one whose name nobody has told. */
export const nameless = (value: unknown): SearchOption => ({ value, label: numberOf(value) })

/**
 * What tells options of one name apart, by their values: the caption, and the number too where that isn't enough. One
 * that bears its name alone has none.
 */
export function marksOf(options: Iterable<SearchOption>): Map<unknown, string> {
  const all = [...options]
  const bearers = new Map<string, number>()
  const keysOf = ({ label, caption }: SearchOption) => [label, `${label}\n${caption ?? ''}`] as const
  for (const key of all.flatMap(keysOf)) bearers.set(key, (bearers.get(key) ?? 0) + 1)

  return new Map(
    all.flatMap((option) => {
      const [name, whole] = keysOf(option)
      if (bearers.get(name) === 1) return []
      const { value, caption } = option
      const isEnough = caption && bearers.get(whole) === 1
      return [[value, isEnough ? caption : [caption, numberOf(value)].filter(Boolean).join(' · ')]]
    }),
  )
}

/** The options for a plain choice, where those of one name bear their mark. */
export function toldApart<Option extends SearchOption>(options: readonly Option[]): Option[] {
  const marks = marksOf(options)
  return options.map((option) => {
    const mark = marks.get(option.value)
    return mark ? { ...option, label: `${option.label} (${mark})` } : option
  })
}
