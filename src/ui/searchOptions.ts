import type { SearchOption } from '@/shared/forms/fields'

const numberOf = (value: unknown) => (typeof value === 'number' ? `#${value}` : String(value))

/** Makes the option for a value whose name isn't known. */
export const nameless = (value: unknown): SearchOption => ({ value, label: numberOf(value) })

function countOf(texts: readonly string[]): Map<string, number> {
  const counts = new Map<string, number>()
  for (const text of texts) counts.set(text, (counts.get(text) ?? 0) + 1)
  return counts
}

const withCaption = ({ label, caption = '' }: SearchOption) => `${label}\n${caption}`

/**
 * Finds the marks that tell options of one name apart, by the options' values: the caption, and the number too where
 * captions are alike. An option whose name no other has gets no mark.
 */
export function marksOf(options: Iterable<SearchOption>): Map<unknown, string> {
  const all = [...options]
  const names = countOf(all.map(({ label }) => label))
  const captioned = countOf(all.map(withCaption))

  const marks = new Map<unknown, string>()
  for (const option of all) {
    const { label, caption, value } = option
    if (names.get(label) === 1) continue
    const isCaptionEnough = captioned.get(withCaption(option)) === 1
    if (!caption) marks.set(value, numberOf(value))
    else marks.set(value, isCaptionEnough ? caption : `${caption} · ${numberOf(value)}`)
  }
  return marks
}

/**
 * Returns the options for a plain choice, which shows no captions. Options that share a name have their mark behind it.
 */
export function toldApart<Option extends SearchOption>(options: readonly Option[]): Option[] {
  const marks = marksOf(options)
  return options.map((option) => {
    const mark = marks.get(option.value)
    return mark ? { ...option, label: `${option.label} (${mark})` } : option
  })
}
