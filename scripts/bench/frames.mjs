/** The value below which this share of the sorted values lies. */
export const share = (sorted, part) => sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * part))] ?? NaN
export const ms = (value) => `${value.toFixed(1)} ms`

const stepsOf = (frames) => frames.slice(1).map((time, place) => time - frames[place])

/** Joins the times of frames. Each entry of `runs` holds frames that followed one another. */
export function framesIn(runs) {
  const steps = runs.flatMap(stepsOf)
  const usual = share(
    [...steps].sort((one, other) => one - other),
    0.5,
  )
  const lost = steps.reduce((sum, step) => sum + Math.max(0, Math.round(step / usual) - 1), 0)
  return { 'frames lost': `${lost} of ${steps.length + lost}`, 'longest frame': ms(Math.max(...steps)) }
}

/**
 * How many frames took longer than `length` milliseconds. The browser's times are exact to a fraction of a millisecond.
 */
export const longFrames = (frames, length) => stepsOf(frames).filter((step) => step > length + 1).length
