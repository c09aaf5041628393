/** The brokers whose accounts can trade, in the order in which people choose among them. */
export const BROKERS = [
  { slug: 'upstox', name: 'Upstox', logo: '/img/brokers/upstox.png' },
  { slug: 'zerodha', name: 'Zerodha', logo: '/img/brokers/zerodha.svg' },
  { slug: 'angel_one', name: 'Angel One', logo: '/img/brokers/angel_one.png' },
  { slug: 'dhan', name: 'Dhan', logo: '/img/brokers/dhan.png' },
  { slug: 'kotak', name: 'Kotak Securities', logo: '/img/brokers/kotak.png' },
  { slug: 'alice_blue', name: 'Alice Blue', logo: '/img/brokers/alice_blue.png' },
] as const

export type BrokerSlug = (typeof BROKERS)[number]['slug']

/** The small logo beside an account. Every broker has an SVG of it, whatever the file type of its `logo`. */
export const brokerMark = (slug: string) => `/img/brokers/${slug}.svg`
