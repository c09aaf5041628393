/** For how many milliseconds a page may still stand while the browser waits for the next one. */
export const DEPARTURE = 10_000

/** When somebody set out for another page, in milliseconds since this one was opened. */
let setOutAt = -Infinity
let isMending = false

window.addEventListener('beforeunload', () => {
  if (!isMending) setOutAt = performance.now()
  isMending = false
})

/*
 * A step back may bring the page as it was left. And whoever still uses the page has stayed: a link to a mail or a phone
 * number leaves nothing, and "Leave site?" can be answered with no.
 */
for (const type of ['pageshow', 'popstate', 'click'])
  window.addEventListener(type, () => (setOutAt = -Infinity), { capture: true })

/** Tells whether somebody is on the way to another page, as a payment provider's, while this one still stands. */
export const isDeparting = () => performance.now() - setOutAt < DEPARTURE

/**
 * Loads the page anew, at another address if there is one, since a part of it is missing. That is no departure: while
 * it lasts, another missing part may still change where it leads.
 */
export function mendPage(address?: string): void {
  isMending = true
  if (address) window.location.assign(address)
  else window.location.reload()
}

/**
 * Lets the browser ask before the page goes. Chrome 109, the last one for Windows 7 and 8, looks at `returnValue` alone.
 */
export function askBeforeLeaving(event: BeforeUnloadEvent): void {
  event.preventDefault()
  event.returnValue = true
}
