/** A made-up origin, used only to let the browser's own rules read a path. */
const HERE = 'https://client.invalid'

/**
 * Tells whether a text from outside is a path of this client that may be followed after signing in. What counts is
 * where a browser would go: it reads "\" as "/", drops tabs and line breaks, and resolves "." and "..". Signing out is
 * never followed, nor below "/app", where links from outside name the same paths.
 */
export function isClientPath(path: unknown): path is string {
  if (typeof path !== 'string' || !path.startsWith('/') || !URL.canParse(path, HERE)) return false
  const { origin, pathname } = new URL(path, HERE)
  return origin === HERE && !/^(\/app)*\/(\/|logout(\/|$))/i.test(pathname)
}
