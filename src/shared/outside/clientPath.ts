/** Any will do: it only tells what a browser makes of a path. */
const HERE = 'https://client.invalid'

/**
 * Whether a text from outside is a path of this client, and so may be followed after signing in. What counts is where a
 * browser would go: it reads "\" as "/", drops tabs and line breaks, and walks "." and "..".
 */
export function isClientPath(path: unknown): path is string {
  if (typeof path !== 'string' || !path.startsWith('/') || !URL.canParse(path, HERE)) return false
  const { origin, pathname } = new URL(path, HERE)
  return origin === HERE && !/^\/(\/|logout(\/|$))/i.test(pathname)
}
