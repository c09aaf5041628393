type Fields = Record<string, unknown>

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What a request carries, whichever way it came: in the address, beside `method`, or nested under `data`. */
export class Args {
  readonly fields: Fields

  constructor(query: Record<string, string>, body: unknown) {
    const flat = isFields(body) ? body : {}
    const { data, ...rest } = flat
    this.fields = { ...query, ...rest, ...(isFields(data) ? data : {}) }
  }

  has = (key: string) => this.fields[key] !== undefined && this.fields[key] !== null && this.fields[key] !== ''

  text(key: string): string | null {
    const value = this.fields[key]
    return this.has(key) && typeof value !== 'object' ? String(value).trim() : null
  }

  /** null: missing, or not a number. */
  number(key: string): number | null {
    const text = this.text(key)
    return text === null || Number.isNaN(Number(text)) ? null : Number(text)
  }

  flag(key: string): boolean | null {
    const text = this.text(key)
    return text === null ? null : text === 'true' || text === '1'
  }

  list = (key: string): unknown[] | null => {
    const value = this.fields[key]
    return Array.isArray(value) ? value : null
  }
}
