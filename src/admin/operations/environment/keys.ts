/** Writes what was typed as a key: in capitals, its words joined by "_". */
export const normalKey = (typed: string | number | null) =>
  String(typed ?? '')
    .replace(/\s+/g, '_')
    .toUpperCase()

export function keyProblem(typed: string, taken: readonly string[]): string | undefined {
  const key = typed.trim().toUpperCase()
  if (!key) return 'Key is required'
  if (!/^[A-Z0-9_]+$/.test(key)) return 'Use A–Z, 0–9, and _ only'
  return taken.some((one) => one.trim().toUpperCase() === key) ? 'Key already exists' : undefined
}
