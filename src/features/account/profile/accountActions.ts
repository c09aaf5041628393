import type { ProfileMethods } from '@/types/remote/profile'

export interface AccountAction {
  id: string
  title: string
  explained: string
  question: string
  icon: string
  color: string
  /** The request that the action sends. An action without one asks its question only: it is yet to be built. */
  method?: keyof ProfileMethods & ('closeAllOpenTrades' | `reset${string}`)
  failed?: string
  label?: string
}

export const ACCOUNT_ACTIONS: readonly AccountAction[] = [
  {
    id: 'close',
    title: 'Close All Open Trades',
    explained: 'Close all your open trades',
    question:
      'Are you sure you want to close all your open trades? This will execute market orders to close all currently open positions.',
    icon: 'close',
    color: 'negative',
    method: 'closeAllOpenTrades',
    failed: 'Failed to close all open trades',
    label: 'Error closing all open trades:',
  },
  {
    id: 'today',
    title: 'Reset Today Trades',
    explained: 'Reset all trades from today',
    question:
      'Are you sure you want to reset all trades from today? This action cannot be undone and will permanently delete all trades created today.',
    icon: 'today',
    color: 'warning',
    method: 'resetTodayTrades',
    failed: 'Failed to reset today trades',
    label: 'Error resetting today trades:',
  },
  {
    id: 'all',
    title: 'Reset All Trades',
    explained: 'Reset all your trades',
    question:
      'Are you sure you want to reset all your trades? This action cannot be undone and will permanently delete all your trade history.',
    icon: 'history',
    color: 'warning',
    method: 'resetAllTrades',
    failed: 'Failed to reset all trades',
    label: 'Error resetting all trades:',
  },
  {
    id: 'bot',
    title: 'Reset Bot Trades',
    explained: 'Reset trades for a specific bot',
    question: 'This will open a dialog to select a bot and reset its trades. Do you want to continue?',
    icon: 'precision_manufacturing',
    color: 'deep-orange-10',
  },
  {
    id: 'bots',
    title: 'Reset All Bot Trades',
    explained: 'Reset all trades for all your bots',
    question:
      'Are you sure you want to reset all trades for all your bots? This action cannot be undone and will permanently delete all trades for all bots.',
    icon: 'apps',
    color: 'deep-orange-10',
    method: 'resetAllBotTrades',
    failed: 'Failed to reset all bot trades',
    label: 'Error resetting all bot trades:',
  },
]
