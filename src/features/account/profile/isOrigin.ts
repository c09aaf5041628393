/** Whether a typed address can stand before the service's paths: http(s), written small, with a host. */
export const isOrigin = (address: string) => /^https?:\/\/[^/?#\s]/.test(address) && URL.canParse(address)
