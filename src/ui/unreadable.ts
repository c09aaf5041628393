import type { QInput } from 'quasar'

/**
 * Tells whether a field holds something that the browser can't read: a number with a slip, or half a date, as
 * "06/03/yyyy". The field's value is empty then.
 */
export const isUnreadable = (field: QInput | null) => field?.nativeEl?.validity?.badInput === true

/**
 * Handles a field's "blur.capture". When a field is left, the kit would put the field's empty value into it, and so
 * erase half a date.
 */
export function keepUnreadable(event: Event): void {
  const { target } = event
  if (target instanceof HTMLInputElement && target.validity.badInput) event.stopImmediatePropagation()
}

/**
 * Takes half a date out of a field that has been left. The kit empties the field too, but Safari then keeps what it
 * can't read, and shows it like a chosen date. Only another date makes it forget.
 */
export function dropUnreadable({ target }: Event): void {
  if (!(target instanceof HTMLInputElement) || !target.validity.badInput) return
  target.value = '2000-01-01'
  target.value = ''
}
