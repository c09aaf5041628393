import type { DateScope } from '@/types/api'
import type { Bot, BotFilters } from '@/types/bot'
import { choices, type FilterField } from '@/shared/forms/fields'

const PERIODS: readonly { value: DateScope; label: string }[] = [
  { value: 'today', label: 'Today' },
  { value: 'yesterday', label: 'Yesterday' },
  { value: 'last_7_trading_days', label: 'Last 7 trading days' },
  { value: 'last_30_trading_days', label: 'Last 30 trading days' },
]

/** The filters that show as tags, in this order. */
export const TAGGED = [
  'idFilter',
  'statusFilter',
  'isLiveFilter',
  'botTypeId',
  'pnlFilter',
  'safeModeFilter',
  'dateFor',
] as const

function botTypes(bots: readonly Bot[]) {
  const names = new Map<string, string>()
  for (const { botTypeKey, botTypeName } of bots) if (botTypeKey && botTypeName) names.set(botTypeKey, botTypeName)
  return [...names].map(([value, label]) => ({ value, label }))
}

/** Makes a choice between two values. Each has the text of its option and a shorter one for the tag. */
const either = (yes: [choice: string, tag: string], no: [choice: string, tag: string]) => ({
  placeholder: 'All',
  options: choices({ true: yes[0], false: no[0] }),
  tag: (value: string) => (value === 'true' ? yes[1] : no[1]),
})

/**
 * The filters of the bot lists, in the order of the panel. The bot types on offer are those of the bots that are shown.
 */
export function botFilterFields(bots: readonly Bot[]): FilterField<BotFilters>[] {
  return [
    { name: 'idFilter', label: 'BOT ID', placeholder: 'e.g. 1,2,3', icon: 'tag', tag: (ids) => `ID: ${ids}` },
    {
      name: 'statusFilter',
      label: 'STATUS',
      icon: 'power_settings_new',
      ...either(['Active', 'Active'], ['Inactive', 'Inactive']),
    },
    {
      name: 'isLiveFilter',
      label: 'MODE',
      icon: 'play_circle',
      ...either(['Live bots', 'Live'], ['Paper bots', 'Paper']),
    },
    { name: 'botTypeId', label: 'BOT TYPE', icon: 'category', placeholder: 'All', options: botTypes(bots) },
    {
      name: 'pnlFilter',
      label: 'P&L',
      icon: 'trending_up',
      placeholder: 'All',
      options: choices({ profit: 'Profit', loss: 'Loss', breakeven: 'Breakeven' }),
    },
    {
      name: 'safeModeFilter',
      label: 'SAFE MODE',
      icon: 'shield',
      ...either(['Safe Mode On', 'Safe Mode'], ['Safe Mode Off', 'Normal Mode']),
    },
    {
      name: 'dateFor',
      label: 'DATE RANGE',
      icon: 'today',
      placeholder: 'Select',
      options: PERIODS,
      initial: 'today',
      group: 'date',
      replaces: ['dateFrom', 'dateTo'],
    },
    { name: 'dateFrom', label: 'CUSTOM DATES', kind: 'date', group: 'date', replaces: ['dateFor'] },
    { name: 'dateTo', label: 'to', kind: 'date', group: 'date', replaces: ['dateFor'] },
  ]
}
