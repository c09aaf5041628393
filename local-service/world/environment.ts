import type { EnvItem } from '@/types/environment'

/** The entries of the server's settings file. None of its secrets opens anything. */
export const usualEnvironment = () =>
  `# Application
APP_NAME=Orvix Bot
APP_VERSION=2.8.1
APP_ENV=demo
APP_DEBUG=false
APP_TIMEZONE=Asia/Kolkata

# Trading
MARKET_FEED_INTERVAL=5
ORDER_TIMEOUT_SECONDS=20
SAFE_MODE_AFTER_LOSSES=4

# Mail
MAIL_FROM_NAME=Orvix Bot
MAIL_FROM_ADDRESS=hello@orvixbot.example
MAIL_PASSWORD=not-a-real-password

# Queues
QUEUE_CONNECTION=redis
QUEUE_RETRY_AFTER=90
REDIS_PASSWORD=not-a-real-one-either`.split('\n')

const settingIn = (line: string) => /^([A-Z0-9_]+)=([^]*)$/.exec(line)

/** A line of the file. Quotation marks hold a value of several lines together. */
export const settingWith = (key: string, value: string) => `${key}=${value.includes('\n') ? `"${value}"` : value}`

const maskOf = (value: string) => (value.length > 4 ? `${value.slice(0, 2)}••••${value.slice(-1)}` : '••••')

export const toEnvItems = (lines: readonly string[]): EnvItem[] =>
  lines.flatMap((line): EnvItem[] => {
    const [, key, value = ''] = settingIn(line) ?? []
    if (key) return [{ type: 'variable', key, masked: maskOf(value) }]
    return line.trim() ? [{ type: 'comment', raw: line }] : []
  })

export const placeOf = (lines: readonly string[], key: string) => lines.findIndex((line) => line.startsWith(`${key}=`))
export function valueAt(lines: readonly string[], place: number): string {
  const value = settingIn(lines[place] ?? '')?.[2] ?? ''
  return value.includes('\n') ? value.slice(1, -1) : value
}
