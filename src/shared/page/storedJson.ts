/**
 * Reads a JSON value from the browser's storage. A missing or unreadable one, or one of the wrong form, is the default.
 */
export function storedJson<T>(
  key: string,
  check: (value: unknown) => value is T,
  fallback: T,
  place: 'localStorage' | 'sessionStorage' = 'localStorage',
): T {
  try {
    const text = window[place].getItem(key)
    if (!text) return fallback
    const value: unknown = JSON.parse(text)
    return check(value) ? value : fallback
  } catch {
    return fallback
  }
}
