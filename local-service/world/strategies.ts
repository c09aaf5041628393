import type { Strategy } from '@/types/bot'

export const STRATEGIES: readonly Strategy[] = [
  { id: 1, name: 'Momentum', key: 'momentum' },
  { id: 2, name: 'Opening Range', key: 'opening_range' },
  { id: 3, name: 'Mean Reversion', key: 'mean_reversion' },
  { id: 4, name: 'Trend Following', key: 'trend_following' },
  { id: 5, name: 'Expiry Fade', key: 'expiry_fade' },
]
