/**
 * One-time tokens that travel in addresses. They must reach neither the log, nor the page views, nor the error reports.
 */
const keys = ['telegram_token', 'google_exchange', 'token', 'upi_return'].join('|')
/**
 * A token in an address's own query. Only the first "?" begins the query: a later one belongs to an address inside it.
 */
const written = new RegExp(`((?:(?:^|[\\s"'<>])[^?\\s"'<>]*\\?|&)(?:${keys})=)[^&#\\s"'<>]*`, 'gi')
/**
 * A token in an address that stands inside another one, as in `redirect`, encoded once or more often. The router leaves
 * "?" and "=" there as they are, and encodes only "&".
 */
const carried = new RegExp(
  `((?:[?&]|%(?:25)*(?:3F|26))(?:${keys})(?:=|%(?:25)*3D))(?:(?!%(?:25)*(?:26|23))[^&#\\s"'<>])*`,
  'gi',
)

/** A token in a path. */
const inPath = /(\/upi\/return\/)[^/?#\s"'<>]+/gi

/** Blanks the one-time tokens in all addresses of a text. The rest stays as it was written. */
export function withoutSecrets(text: string): string {
  return text.replace(written, '$1').replace(carried, '$1').replace(inPath, '$1')
}
