/** A value kept in the browser as JSON. A missing text, one that is no JSON and one of the wrong form read as the default. */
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
