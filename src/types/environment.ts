/** One line of the server's settings file. */
export type EnvItem =
  | { type: 'comment'; raw?: string | null }
  /** A setting. Its value comes only in masked form. */
  | { type: 'variable'; key: string; masked?: string | null }

/** One step of rebuilding the caches. */
export interface RecacheResult {
  label: string
  success: boolean
  output?: string | null
  error?: string | null
}
