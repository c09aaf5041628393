import { botName } from '@/shared/formats/botName'
import type { Question } from '@/shared/steps/confirmAction'
import { useAction } from '@/shared/steps/useAction'
import type { Bot } from '@/types/bot'
import type { BotView } from '../useBotView'

export const liveModeQuestion = (bot: Bot, isLive: boolean): Question =>
  isLive
    ? {
        title: 'Enable Live Trading',
        message: `Switch "${botName(bot)}" to LIVE?`,
        ok: 'Go Live',
        color: 'positive',
        escapable: true,
      }
    : {
        title: 'Switch to Paper',
        message: `Switch "${botName(bot)}" to paper trading? Any open live orders will be closed.`,
        ok: 'Switch to Paper',
        color: 'grey-8',
        escapable: true,
      }

/**
 * The switches that start and stop the bot, and that set it to live or paper trading. Each sends what its question
 * said, whatever a refresh has brought meanwhile.
 */
export function useBotSwitches({ bot, saveBotChange, changed, onBot }: BotView) {
  const named = () => `"${botName(bot.value)}"`

  const changeBotStatus = useAction((status: boolean) => saveBotChange({ status }), {
    ask: (on) =>
      on
        ? { title: 'Activate Bot', message: `Activate ${named()}?`, ok: 'Activate', color: 'positive', escapable: true }
        : {
            title: 'Deactivate Bot',
            message: `Deactivate ${named()}?`,
            ok: 'Deactivate',
            color: 'negative',
            escapable: true,
          },
    done: (_, on) => `Bot ${on ? 'activated' : 'deactivated'}`,
    failed: 'Failed to update status',
    then: (_, status) => changed({ status }),
    ...onBot,
  })

  const changeLiveMode = useAction((isLive: boolean) => saveBotChange({ isLive }), {
    ask: (on) => liveModeQuestion(bot.value, on),
    done: (_, on) => `Switched to ${on ? 'live' : 'demo'} mode`,
    failed: 'Failed to update mode',
    then: (_, isLive) => changed({ isLive }),
    ...onBot,
  })

  return { changeBotStatus, changeLiveMode }
}
