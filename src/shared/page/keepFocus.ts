const CONTROLS =
  'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex="0"]:not(:disabled)'

/** Keeps Tab inside a layer that covers the page: after the last control comes the first one. */
export function keepFocus(event: KeyboardEvent, layer: HTMLElement): void {
  if (event.key !== 'Tab') return
  const controls = [...layer.querySelectorAll<HTMLElement>(CONTROLS)].filter((control) => control.offsetParent)
  const first = controls[0]
  const last = controls.at(-1)
  const leaving = event.shiftKey ? first : last
  const entering = event.shiftKey ? last : first
  const { activeElement } = document
  const isInside = activeElement !== layer && layer.contains(activeElement)
  if (isInside && activeElement !== leaving) return
  event.preventDefault()
  entering?.focus()
}
