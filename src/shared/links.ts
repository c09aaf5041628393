/** Opens an outside address in a new tab that can't reach back. Anything but http(s) stays closed. */
export function openExternal(address?: string | null): boolean {
  if (!isWebAddress(address)) return false
  window.open(address, '_blank', 'noopener,noreferrer')
  return true
}

/** Whether a text from outside may be shown as a link. */
export const isWebAddress = (address?: string | null): address is string =>
  !!address && URL.canParse(address) && ['http:', 'https:'].includes(new URL(address).protocol)
