import type { QInput } from 'quasar'

/**
 * A field's value is empty while the browser can't read what stands in it: a number with a slip, or a date of which only
 * half is typed, as "06/03/yyyy".
 */
export const isUnreadable = (field: QInput | null) => field?.nativeEl?.validity?.badInput === true

/**
 * For a field's "blur.capture": the kit would put the empty value into the field as it is left, and half a date would turn
 * into none.
 */
export function keepUnreadable(event: Event): void {
  const { target } = event
  if (target instanceof HTMLInputElement && target.validity.badInput) event.stopImmediatePropagation()
}
