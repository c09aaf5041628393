/** One-time tokens that travel in addresses. They must reach neither the log, nor the page views, nor the error reports. */
const SECRET_KEYS = ['telegram_token', 'google_exchange', 'token']

const keys = SECRET_KEYS.join('|')
const written = new RegExp(`([?&](?:${keys})=)[^&#\\s"'<>]*`, 'gi')
/** The same inside an address that another one carries, such as `redirect`, encoded once or more often. */
const carried = new RegExp(`(%(?:25)*(?:3F|26)(?:${keys})%(?:25)*3D)(?:(?!%(?:25)*(?:26|23))[^&#\\s"'<>])*`, 'gi')

/** A text with the values of the one-time tokens in its addresses left out. The rest stays as it was written. */
export function withoutSecrets(text: string): string {
  return text.replace(written, '$1').replace(carried, '$1')
}

/** The same for a query that has been read into a record. */
export function queryWithoutSecrets<T>(query: Record<string, T>): Record<string, T | string> {
  return Object.fromEntries(
    Object.entries(query).map(([key, value]) => {
      if (SECRET_KEYS.includes(key)) return [key, '']
      return [key, typeof value === 'string' ? withoutSecrets(value) : value]
    }),
  )
}
