/** Milliseconds without a screen until the page says that it still loads, and until it says that it has failed. */
export const SLOW = 5000
export const LOST = 40_000

export const STILL_LOADING = 'Still loading…'
export const FAILED = 'Orvix Bot could not be loaded.'
