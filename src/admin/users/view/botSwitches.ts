import type { Bot } from '@/types/bot'

interface BotSwitch {
  /** The field to send, with its new value. `current` tells whether the switch is on now. */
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
    // Despite its name, the field says whether new lots may be added: leaving safe mode sends true.
    change: (current) => ({ hasPauseNewLotAdd: current }),
    done: (current) => `Safe mode ${current ? 'disabled' : 'enabled'} successfully`,
    failed: 'Failed to update bot safe mode',
  },
} satisfies Record<string, BotSwitch>
