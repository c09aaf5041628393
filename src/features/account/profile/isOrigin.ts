/** Tells whether a typed address can stand before the service's paths: with a host, and http(s) in small letters. */
export const isOrigin = (address: string) => /^https?:\/\/[^/?#\s]/.test(address) && URL.canParse(address)
