import type { FeedType } from '@/types/marketFeed'

/** The ways in which the market's prices can reach the service. */
export const FEED_TYPES: readonly { value: FeedType; label: string; description: string }[] = [
  { value: 'websocket', label: 'WebSocket', description: 'Real-time WebSocket feed from Upstox' },
  { value: 'api', label: 'API', description: 'REST API polling for market data' },
  { value: 'hybrid', label: 'Hybrid', description: 'WebSocket primary with API fallback' },
]
