/** One-time tokens that travel in addresses. They must reach neither the log, nor the page views, nor the error reports. */
const keys = ['telegram_token', 'google_exchange', 'token', 'upi_return'].join('|')
/** In an address's own query. Only its first "?" begins one: a later one stands in an address that this one carries. */
const written = new RegExp(`((?:(?:^|[\\s"'<>])[^?\\s"'<>]*\\?|&)(?:${keys})=)[^&#\\s"'<>]*`, 'gi')
/**
 * The same inside an address that another one carries, such as `redirect`, encoded once or more often. The router leaves
 * "?" and "=" there as they are, and encodes "&" alone.
 */
const carried = new RegExp(
  `((?:[?&]|%(?:25)*(?:3F|26))(?:${keys})(?:=|%(?:25)*3D))(?:(?!%(?:25)*(?:26|23))[^&#\\s"'<>])*`,
  'gi',
)

/** One that stands in a path. */
const inPath = /(\/upi\/return\/)[^/?#\s"'<>]+/gi

/** A text with the values of the one-time tokens in its addresses left out. The rest stays as it was written. */
export function withoutSecrets(text: string): string {
  return text.replace(written, '$1').replace(carried, '$1').replace(inPath, '$1')
}
