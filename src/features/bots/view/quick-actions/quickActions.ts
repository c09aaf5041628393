import { toNumber } from '@/shared/formats/formatters'
import type { Bot } from '@/types/bot'

/** One step that acts on a bot's trades, or on whether it makes new ones. */
export interface BotQuickAction {
  /** The service's name for the step. */
  key: string
  label: string
  description: string
  icon: string
  color: 'warning' | 'primary' | 'positive' | 'negative'
  disable?: (bot: Bot) => boolean
}

const hasNoneOpen = ({ openTradeCount }: Bot) => toNumber(openTradeCount) <= 0

export const SAFE_MODE = 'toggle_safe_mode'
export const CLOSE_ALL = 'close_all_open_trades'

const ON_TRADES: readonly BotQuickAction[] = [
  {
    key: CLOSE_ALL,
    label: 'Close All Open Trades',
    description: 'Close all open positions at market',
    icon: 'close_fullscreen',
    color: 'primary',
    disable: hasNoneOpen,
  },
  {
    key: 'close_all_profit_trades',
    label: 'Close Profit Trades',
    description: 'Close only profitable positions',
    icon: 'attach_money',
    color: 'positive',
    disable: hasNoneOpen,
  },
  {
    key: 'close_all_loss_trades',
    label: 'Close Loss Trades',
    description: 'Close only losing positions',
    icon: 'trending_down',
    color: 'negative',
    disable: hasNoneOpen,
  },
  {
    key: 'reset_open_trades',
    label: 'Reset Open Trades',
    description: 'Delete all open trades without closing',
    icon: 'backspace',
    color: 'negative',
    disable: hasNoneOpen,
  },
  {
    key: 'reset_today_trades',
    label: "Reset Today's Trades",
    description: "Delete today's trades permanently",
    icon: 'history',
    color: 'negative',
  },
  {
    key: 'reset_all_trades',
    label: 'Reset All Trades',
    description: 'Delete all trades permanently',
    icon: 'delete_forever',
    color: 'negative',
  },
]

export function quickActionsOf(isPaused: boolean, offered: 'all' | 'safe mode' | 'none'): BotQuickAction[] {
  if (offered === 'none') return []
  const texts = isPaused
    ? { label: 'Paused', description: 'Resume adding new lots', icon: 'pause_circle' }
    : { label: 'Trading', description: 'Pause adding new lots', icon: 'play_circle' }
  const safeMode: BotQuickAction = { ...texts, key: SAFE_MODE, color: 'warning' }
  return offered === 'all' ? [safeMode, ...ON_TRADES] : [safeMode]
}

const LARGEST_ADDEND = 9

const upTo = (largest: number) => 1 + Math.floor(Math.random() * largest)

/** Makes a small sum with four different answers to choose from, so that nobody closes or deletes trades by a slip. */
export function newChallenge() {
  const a = upTo(LARGEST_ADDEND)
  const b = upTo(LARGEST_ADDEND)
  const sum = a + b
  const choices = new Set([sum])
  while (choices.size < 4) choices.add(upTo(2 * LARGEST_ADDEND))
  const shuffled = [...choices].map((choice) => ({ choice, rank: Math.random() }))
  shuffled.sort((one, other) => one.rank - other.rank)
  return { a, b, sum, choices: shuffled.map(({ choice }) => choice) }
}
