import type { Tone } from '@/shared/formats/tones'
import type { BrokerAnalyticsProvider, IntegrationPriority } from '@/types/brokerAnalytics'

/** The priorities, in the order in which brokers are to be integrated. */
const PRIORITIES: readonly { value: IntegrationPriority; title: string; icon: string; tone: Tone }[] = [
  { value: 'high', title: 'High Priority — Integrate First', icon: 'priority_high', tone: 'loss' },
  { value: 'medium', title: 'Medium Priority', icon: 'trending_up', tone: 'warn' },
  { value: 'low', title: 'Low Priority', icon: 'low_priority', tone: 'info' },
  { value: 'none', title: 'No Users Yet', icon: 'person_off', tone: 'neutral' },
  { value: 'not_available', title: 'Not Available', icon: 'block', tone: 'neutral' },
]

/** Groups the brokers by priority. Each group keeps the service's order. */
export const byPriority = (providers: readonly BrokerAnalyticsProvider[]) =>
  PRIORITIES.map((priority) => ({
    ...priority,
    providers: providers.filter(({ integration_priority }) => integration_priority === priority.value),
  }))
