/** One line of the server's settings file. */
export type EnvItem =
  | { type: 'comment'; raw?: string | null }
  /** The value is known by its mask alone. */
  | { type: 'variable'; key: string; masked?: string | null }

/** One step of building the caches anew. */
export interface RecacheResult {
  label: string
  success: boolean
  output?: string | null
  error?: string | null
}
