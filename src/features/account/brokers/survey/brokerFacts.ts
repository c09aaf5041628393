import type { BrokerProvider } from '@/types/broker'

export const isIntegrated = ({ is_integrated: is }: BrokerProvider) => is === true || is === 'true'

/** The first letters of a name's first two words. */
export const initialsOf = (name?: string | null) =>
  (name ?? '')
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 2)
    .map(([letter = '']) => letter.toUpperCase())
    .join('')

const yesOrNo = (is?: boolean) => (is ? 'Yes' : 'No')

export const apiRows = (broker: BrokerProvider) => [
  { label: 'Pricing', value: broker.api_pricing === 'free' ? 'Free' : broker.api_pricing },
  { label: 'Auth', value: broker.api_auth_type },
  { label: 'Rate Limit', value: broker.api_rate_limit },
  { label: 'WebSocket', value: yesOrNo(broker.api_websocket) },
  { label: 'Historical Data', value: yesOrNo(broker.api_historical_data) },
  { label: 'Market Data', value: yesOrNo(broker.api_market_data) },
]
