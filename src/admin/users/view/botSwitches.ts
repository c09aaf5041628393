import type { Bot } from '@/types/bot'

interface BotSwitch {
  /** What turns the present state round. */
  change: (current: boolean) => Partial<Bot>
  done: (current: boolean) => string
  failed: string
}

export const BOT_SWITCHES = {
  status: {
    change: (current) => ({ status: !current }),
    done: (current) => `Bot ${current ? 'deactivated' : 'activated'} successfully`,
    failed: 'Failed to update bot status',
  },
  live: {
    change: (current) => ({ isLive: !current }),
    done: (current) => `Bot switched to ${current ? 'demo' : 'live'} successfully`,
    failed: 'Failed to update bot live status',
  },
  safeMode: {
    // The field says whether lots may be added, so that leaving safe mode sends true.
    change: (current) => ({ hasPauseNewLotAdd: current }),
    done: (current) => `Safe mode ${current ? 'disabled' : 'enabled'} successfully`,
    failed: 'Failed to update bot safe mode',
  },
} satisfies Record<string, BotSwitch>
