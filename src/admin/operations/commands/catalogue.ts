import type { FieldValues } from '@/shared/forms/fields'
import type { CommandInfo } from '@/types/command'

interface QuickGroup {
  title: string
  color: string
  icon: string
  /** What people can't tell from the names of the commands. */
  warning?: string
  commands: readonly (readonly [label: string, command: string])[]
}

export const QUICK_GROUPS: readonly QuickGroup[] = [
  {
    title: 'Market & Data',
    color: 'info',
    icon: 'candlestick_chart',
    commands: [
      ['Sync Derivative', 'app:sync-derivative'],
      ['Sync Holidays', 'app:sync-holidays-from-upstox'],
      ['Clean Derivatives', 'app:derivatives:clean'],
      ['Remove Expired', 'app:remove-expired-scripts'],
    ],
  },
  {
    title: 'Bot & Trade',
    color: 'warning',
    icon: 'smart_toy',
    warning: '“Remove All Trades”, “Reset All” and “Reset Today” delete trades of all users, open ones too.',
    commands: [
      ['Close All Trades', 'app:close-all-open-trades'],
      ['Remove All Trades', 'app:remove-all-open-trades'],
      ['Reset All', 'app:reset-all-bots-and-trades'],
      ['Reset Today', 'app:reset-all-today-trades'],
      ['Reset Peak Data', 'app:reset-peak-data'],
      ['Remove Safe Mode', 'app:remove-bot-which-are-in-safe-mode'],
    ],
  },
  {
    title: 'System',
    color: 'negative',
    icon: 'dns',
    commands: [
      ['Reboot Machine', 'app:reboot-machine'],
      ['Telegram Test', 'app:send-test-message-to-all-channels'],
      ['Discord Test', 'app:send-test-message-to-discord-channels'],
      ['Email Previews', 'app:trigger-admin-email-previews'],
    ],
  },
]

export interface OptionRow {
  id: number
  key: string
  value: string
}

/** The options by their names without dashes. Of two rows with the same name, the later counts. */
export const optionsOf = (rows: readonly FieldValues[]): Record<string, string> =>
  Object.fromEntries(
    rows.flatMap(({ key, value }) => (key ? [[String(key).replace(/^--?/, ''), String(value ?? '')]] : [])),
  )

const OFFERED = ['queue', 'timeout']
/** The options that are usually set for a command. */
export const usualOptions = ({ options }: CommandInfo) => OFFERED.filter((name) => options?.includes(name))

export function foundCommands(commands: readonly CommandInfo[], search?: string | null): readonly CommandInfo[] {
  const text = (search ?? '').toLowerCase()
  return commands.filter(({ name, description }) => `${name}\n${description ?? ''}`.toLowerCase().includes(text))
}
