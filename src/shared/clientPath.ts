/**
 * Whether a text from outside is a path of this client, and so may be followed after signing in. Browsers read "\" as
 * "/", and drop tabs and line breaks: both could turn a path into another site's address.
 */
export function isClientPath(path: unknown): path is string {
  if (typeof path !== 'string' || !/^\/(?![/\\])/.test(path) || /[\t\r\n]/.test(path)) return false
  return !/^\/logout(?:[/?#]|$)/i.test(path)
}
