/** The signal events that the service records about an open trade, in the order in which screens offer them. */
const CATALOGUE = {
  OPEN: { label: 'Open', color: '#22c55e', tone: 'positive', icon: 'play_arrow' },
  CLOSE: { label: 'Close', color: '#ef4444', tone: 'negative', icon: 'stop' },
  HIGHEST_HIT: { label: 'Highest Hit', color: '#059669', tone: 'positive', icon: 'trending_up' },
  LOWEST_HIT: { label: 'Lowest Hit', color: '#b91c1c', tone: 'negative', icon: 'trending_down' },
  FIRST_PROFIT_REACHED: { label: 'First Profit', color: '#14b8a6', tone: 'positive', icon: 'monetization_on' },
  FIRST_LOSS_REACHED: { label: 'First Loss', color: '#f97316', tone: 'negative', icon: 'money_off' },
  DONT_WAIT_FOR_MORE_LOSS: { label: "Don't Wait Loss", color: '#d97706', tone: 'warning', icon: 'warning' },
  IN_PROFIT: { label: 'In Profit', color: '#10b981', tone: 'positive', icon: 'trending_up' },
  IN_LOSS: { label: 'In Loss', color: '#f87171', tone: 'negative', icon: 'trending_down' },
  LOSING_PROFIT: { label: 'Losing Profit', color: '#f59e0b', tone: 'warning', icon: 'warning' },
  CONTINUE_LOSS: { label: 'Continue Loss', color: '#dc2626', tone: 'negative', icon: 'error' },
  HALF_PROFIT_CROSSED: { label: 'Half Target', color: '#3b82f6', tone: 'info', icon: 'signal_cellular_alt' },
  TARGET_PROFIT_CROSSED: { label: 'Target Reached', color: '#8b5cf6', tone: 'secondary', icon: 'flag' },
  OPPOSITE_TRADE: { label: 'Opposite Trade', color: '#06b6d4', tone: 'info', icon: 'swap_horiz' },
  BARE_MINIMUM_PROFIT_CROSSED: { label: 'Min Profit', color: '#0d9488', tone: 'positive', icon: 'check_circle' },
  BARE_MAXIMUM_LOSS_CROSSED: { label: 'Max Loss', color: '#e11d48', tone: 'negative', icon: 'dangerous' },
  CLOSED_WITH_BOT_SAFE_MODE: { label: 'Safe Mode Close', color: '#6366f1', tone: 'primary', icon: 'shield' },
} as const

export type TradeEventType = keyof typeof CATALOGUE
export type TradeEventTone = (typeof CATALOGUE)[TradeEventType]['tone'] | 'grey'

export const isTradeEventType = (type: string): type is TradeEventType => Object.hasOwn(CATALOGUE, type)

export const TRADE_EVENT_TYPES = Object.keys(CATALOGUE).filter(isTradeEventType)

/** @public */
export const TRADE_EVENT_OPTIONS = TRADE_EVENT_TYPES.map((type) => {
  const { label, color, icon } = CATALOGUE[type]
  return { type, label, color, icon }
})

const entryOf = (type: string) => (isTradeEventType(type) ? CATALOGUE[type] : undefined)

export const tradeEventColor = (type: string): string => entryOf(type)?.color ?? '#6b7280'
export const tradeEventTone = (type: string): TradeEventTone => entryOf(type)?.tone ?? 'grey'
export const tradeEventIcon = (type: string): string => entryOf(type)?.icon ?? 'circle'
export const tradeEventLabel = (type: string): string => entryOf(type)?.label ?? type.replaceAll('_', ' ')
