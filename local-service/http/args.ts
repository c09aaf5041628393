type Fields = Record<string, unknown>

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads the fields of an address's query. `key[]` stands for a list of values. */
export const queryFields = (query: Record<string, string[]>): Fields =>
  Object.fromEntries(
    Object.entries(query).map(([key, values]) => (key.endsWith('[]') ? [key.slice(0, -2), values] : [key, values[0]])),
  )

/** The arguments of a request, whether they came in the address, beside `method`, or nested under `data`. */
export class Args<Key extends string = string> {
  readonly fields: Fields
  readonly isNested: boolean

  constructor(query: Fields, body: unknown) {
    const flat = isFields(body) ? body : {}
    const { data, ...rest } = flat
    this.isNested = isFields(data)
    this.fields = { ...query, ...rest, ...(isFields(data) ? data : {}) }
  }

  has(key: Key): boolean {
    return this.fields[key] !== undefined && this.fields[key] !== null && this.fields[key] !== ''
  }

  text(key: Key): string | null {
    const value = this.fields[key]
    return this.has(key) && typeof value !== 'object' ? String(value).trim() : null
  }

  /** null stands for a missing argument and for one that is no number. */
  number(key: Key): number | null {
    const text = this.text(key)
    return text === null || Number.isNaN(Number(text)) ? null : Number(text)
  }

  flag(key: Key): boolean | null {
    const text = this.text(key)
    return text === null ? null : text === 'true' || text === '1'
  }

  list(key: Key): unknown[] | null {
    const value = this.fields[key]
    return Array.isArray(value) ? value : null
  }
}
