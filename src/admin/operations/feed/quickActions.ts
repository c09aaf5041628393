import type { Tone } from '@/shared/formats/tones'
import type { FeedActionCount } from '@/types/marketFeed'

export type FeedQuickActionKey = 'force-update-all' | 'force-update-indices' | 'clean-all' | 'clean-expired'

/** An action on the market data, which staff confirm after a look at how many records it touches. */
export interface FeedQuickAction {
  /** Which records are counted, as the end of the address that counts them. */
  count: string
  order: `POST /admin/market-feed-manager/actions/${'force-update' | 'clean'}/:scope`
  scope: string
  dialog: FeedQuickActionDialog
}

interface FeedQuickActionDialog {
  title: string
  subtitle: string
  icon: string
  iconColor: Tone
  details: string[]
  isDestructive?: boolean
  confirmLabel: string
  confirmColor: string
}

const FORCE_UPDATE = 'POST /admin/market-feed-manager/actions/force-update/:scope'
const CLEAN = 'POST /admin/market-feed-manager/actions/clean/:scope'

export const FEED_QUICK_ACTIONS: Record<FeedQuickActionKey, FeedQuickAction> = {
  'force-update-all': {
    count: 'instruments',
    order: FORCE_UPDATE,
    scope: 'all',
    dialog: {
      title: 'Force Market Update',
      subtitle: 'Update all instruments immediately',
      icon: 'sync',
      iconColor: 'accent',
      confirmLabel: 'Update',
      confirmColor: 'primary',
      details: [
        'Trigger ~1,500 API calls immediately',
        'Consume 8-10% of rate limit quota',
        'Dispatch high-priority jobs to queue',
      ],
    },
  },
  'force-update-indices': {
    count: 'indices',
    order: FORCE_UPDATE,
    scope: 'indices',
    dialog: {
      title: 'Force Index Update',
      subtitle: 'Update index instruments only',
      icon: 'trending_up',
      iconColor: 'info',
      confirmLabel: 'Update',
      confirmColor: 'info',
      details: ['Update 6 index instruments only', 'Faster than full market update', 'Minimal rate limit impact'],
    },
  },
  'clean-all': {
    count: 'all-records',
    order: CLEAN,
    scope: 'all',
    dialog: {
      title: 'Clean All Derivative Data',
      subtitle: 'Clear all historical data',
      icon: 'delete_forever',
      iconColor: 'loss',
      confirmLabel: 'Clean All',
      confirmColor: 'negative',
      details: ['Set derivativesData to empty JSON {}', 'Keep ltp, bidP, askP, atp unchanged', 'Cannot be undone'],
      isDestructive: true,
    },
  },
  'clean-expired': {
    count: 'expired',
    order: CLEAN,
    scope: 'expired',
    dialog: {
      title: 'Clean Expired Data',
      subtitle: 'Clear data for expired instruments only',
      icon: 'event_busy',
      iconColor: 'warn',
      confirmLabel: 'Clean Expired',
      confirmColor: 'warning',
      details: [
        'Remove data for expired instruments only',
        'Keep active instruments unchanged',
        'Recommended maintenance operation',
      ],
    },
  },
}

export const estimateOf = (key: FeedQuickActionKey, { estimate, count }: FeedActionCount) =>
  key === 'clean-all' ? { affected_records: count ?? 0 } : (estimate ?? {})
