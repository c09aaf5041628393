export interface ValueRange {
  min: number
  max: number
  interval: number
}

function roundStep(least: number): number {
  const power = 10 ** Math.floor(Math.log10(least || 1))
  return power * ([1, 2, 2.5, 5].find((step) => step * power >= least) ?? 10)
}

/** The range that holds both values and is divided at round numbers into at most so many parts, or one more. */
export function roundedRange(low: number, high: number, parts: number): ValueRange {
  const interval = roundStep((high - low) / Math.max(2, parts))
  return { min: Math.floor(low / interval) * interval, max: Math.ceil(high / interval) * interval, interval }
}

/** Ranges for two axes side by side whose zeros lie at one height: a profit must not stand beside another's loss. */
export function rangesOnOneZero(extents: readonly (readonly [low: number, high: number])[], parts: number) {
  const below = Math.max(
    ...extents.map(([low, high]) => -Math.min(0, low) / (Math.max(0, high) - Math.min(0, low) || 1)),
  )
  const above = Math.max(
    ...extents.map(([low, high]) => Math.max(0, high) / (Math.max(0, high) - Math.min(0, low) || 1)),
  )
  const down = below && Math.max(1, Math.round((parts * below) / (below + above)))
  const up = above && Math.max(1, parts - down)
  return extents.map(([low, high]): ValueRange => {
    const interval = roundStep(Math.max(down && -low / down, up && high / up))
    return { min: -down * interval, max: (up || (down ? 0 : 1)) * interval, interval }
  })
}
