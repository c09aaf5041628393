import { botName } from '@/shared/formats/botName'
import type { Question } from '@/shared/steps/confirmAction'
import { useAction } from '@/shared/steps/useAction'
import { useBotListStore } from '@/stores/botListStore'
import type { Bot } from '@/types/bot'
import type { BotView } from '../useBotView'

interface Switched {
  /** Whether the bot is in safe mode now. */
  isOn: boolean
  message?: string
}

export const safeModeNotice = ({ isOn }: Switched) => `Trading ${isOn ? 'paused' : 'resumed'}`

/**
 * Puts the bot into safe mode, or takes it out. The service can only turn the mode round, so the bot is loaded first:
 * if it has just paused itself, "Pause" would set it trading again.
 */
export async function switchSafeMode({ id, mode, readBot, saveBotChange }: BotView, isOn: boolean): Promise<Switched> {
  if (mode.quickActions === 'safe mode') {
    await saveBotChange({ hasPauseNewLotAdd: !isOn })
    return { isOn }
  }
  // A record without `isInSafeMode` counts as trading, as the controls show it.
  const { isInSafeMode } = await readBot()
  if ((isInSafeMode === true) === isOn) return { isOn }
  const { result, message } = await useBotListStore().performBotQuickAction(id, 'toggle_safe_mode')
  return { isOn: result?.now_in_safe_mode ?? isOn, message }
}

export const safeModeQuestion = (bot: Bot, isOn: boolean): Question =>
  isOn
    ? {
        title: 'Pause Trading',
        message: `Pause trading for "${botName(bot)}"? Bot will stop adding new lots. All open trades will be closed.`,
        ok: 'Pause',
        color: 'warning',
        escapable: true,
      }
    : {
        title: 'Resume Trading',
        message: `Resume trading for "${botName(bot)}"? Bot will continue adding new lots.`,
        ok: 'Resume',
        color: 'grey-8',
        escapable: true,
      }

/** The switches that put the bot into safe mode, and that decide which trades it keeps there. */
export function useSafeMode(view: BotView) {
  const { bot, saveBotChange, changed, onBot } = view

  const setSafeMode = useAction((isOn: boolean) => switchSafeMode(view, isOn), {
    ask: (isOn) => safeModeQuestion(bot.value, isOn),
    done: safeModeNotice,
    failed: 'Failed to update trading state',
    then: ({ isOn }) => changed({ isInSafeMode: isOn }),
    ...onBot,
  })

  const setKeepProfitTrades = useAction(
    (keepProfitTradesOnSafeMode: boolean) => saveBotChange({ keepProfitTradesOnSafeMode }),
    {
      done: (_, isOn) =>
        isOn ? 'Profitable trades will stay open on safe mode' : 'Safe mode will close all open trades',
      failed: 'Failed to update setting',
      then: (_, keepProfitTradesOnSafeMode) => changed({ keepProfitTradesOnSafeMode }),
      ...onBot,
    },
  )

  return { setSafeMode, setKeepProfitTrades }
}
