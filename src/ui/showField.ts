/**
 * Brings the field that failed its rule into view. The kit only gives it the focus, so that a long form would seem to
 * do nothing.
 */
export function showField(field: object): void {
  if ('$el' in field && field.$el instanceof HTMLElement) field.$el.scrollIntoView({ block: 'center' })
}
