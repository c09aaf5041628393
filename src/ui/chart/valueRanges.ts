export interface ValueRange {
  min: number
  max: number
  interval: number
}

function roundStep(least: number): number {
  const power = 10 ** Math.floor(Math.log10(least || 1))
  return power * ([1, 2, 2.5, 5].find((step) => step * power >= least) ?? 10)
}

/** Whether a rounder amount is written in the same way, as 2,000 and 1,500 both are "₹2k". */
const isWrittenRounded = (amount: number, write: (amount: number) => string) =>
  [1, 2, 3].some((digits) => {
    const rounder = Number(amount.toPrecision(digits))
    return rounder !== amount && write(rounder) === write(amount)
  })

/** Finds the least step between the amounts of an axis at which each is written exactly; 0 if there is no such step. */
export function leastStep(low: number, high: number, parts: number, write: (amount: number) => string): number {
  for (let step = roundStep((high - low) / parts); step < high - low; step = roundStep(step * 1.01)) {
    const first = Math.floor(low / step)
    const amounts = Array.from({ length: Math.ceil(high / step) - first + 1 }, (_, at) =>
      Number(((first + at) * step).toPrecision(12)),
    )
    if (!amounts.some((amount) => isWrittenRounded(amount, write))) return step
  }
  return 0
}

/** Finds the range that holds both values and is divided at round numbers into at most so many parts, or one more. */
export function roundedRange(low: number, high: number, parts: number, least = 0): ValueRange {
  const interval = Math.max(least, roundStep((high - low) / Math.max(2, parts)))
  // Adding 0 turns -0 into a plain zero, which is written without a sign.
  return { min: Math.floor(low / interval) * interval, max: Math.ceil(high / interval) * interval + 0, interval }
}

type Extents = readonly (readonly [low: number, high: number])[]
/** Finds the least step that an axis may have in a range. */
type LeastStep = (low: number, high: number, parts: number, axis: number) => number

/**
 * Finds ranges for two axes side by side whose zeros lie at one height: a profit must not stand beside another's loss.
 * Of all places for the zero, the one that leaves least of either axis empty is taken.
 */
export function rangesOnOneZero(extents: Extents, parts: number, leastStepIn: LeastStep = () => 0): ValueRange[] {
  let best = zeroPlaced(extents, parts, leastStepIn)
  // Widened steps leave room above the values: fewer parts may fit better.
  for (let fewer = parts - 1; best.isWidened && fewer > 1; fewer--) {
    const place = zeroPlaced(extents, fewer, leastStepIn)
    if (place.emptiness < best.emptiness) best = place
  }
  return best.ranges
}

function zeroPlaced(extents: Extents, parts: number, leastStepIn: LeastStep) {
  const hasLoss = extents.some(([low]) => low < 0)
  const hasGain = extents.some(([, high]) => high > 0) || !hasLoss
  const first = hasLoss ? 1 : 0
  const last = hasGain ? parts - 1 : parts
  const places = Array.from({ length: hasLoss ? last : 1 }, (_, at) => {
    const down = first + at
    const up = parts - down
    let isWidened = false
    const ranges = extents.map(([low, high], axis): ValueRange => {
      const step = roundStep(Math.max(down && -low / down, up && high / up))
      const interval = Math.max(step, leastStepIn(-down * step, up * step, parts, axis))
      isWidened ||= interval > step
      return { min: 0 - down * interval, max: up * interval, interval }
    })
    const emptiness = ranges.map(({ min, max }, axis) => {
      const [low, high] = extents[axis] ?? [0, 0]
      return (max - min) / (Math.max(0, high) - Math.min(0, low) || Infinity)
    })
    return { ranges, emptiness: Math.max(...emptiness), isWidened }
  })
  return places.reduce((best, place) => (place.emptiness < best.emptiness ? place : best))
}
