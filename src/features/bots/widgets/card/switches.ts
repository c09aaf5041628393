/*
 * Pairs the present position of a bot's switch with the question to confirm before turning it.
 * Each function only reads the bot and changes nothing, and its question describes the move to the
 * opposite position.
 */
import { botName } from '@/shared/formats/botName'
import type { Question } from '@/shared/steps/confirmAction'
import type { Bot } from '@/types/bot'
import { isInSafeMode } from './botFigures'

/** The present position of a bot's switch, and the question before it is turned. */
interface Switch {
  current: boolean
  question: Question
}

export function statusSwitch(bot: Bot): Switch {
  const name = botName(bot)
  return bot.status
    ? {
        current: true,
        question: { title: 'Confirm Deactivate', message: `DEACTIVATE bot "${name}"?`, color: 'negative' },
      }
    : { current: false, question: { title: 'Confirm Activate', message: `ACTIVATE bot "${name}"?`, color: 'positive' } }
}

export function liveSwitch(bot: Bot): Switch {
  const name = botName(bot)
  const message = bot.isLive
    ? `SWITCH TO PAPER TRADING MODE for "${name}"? Any open live orders will be closed.`
    : `SWITCH TO LIVE MODE for "${name}"?`
  // A missing `isLive` counts as false, in line with the message above, which then offers live
  // mode.
  return { current: Boolean(bot.isLive), question: { title: 'Confirm Mode Change', message, color: 'info' } }
}

export function safeModeSwitch(bot: Bot): Switch {
  // Without a flag of its own, a bot whose `hasPauseNewLotAdd` is false counts as in safe mode, so
  // it gets the question for disabling.
  const current = isInSafeMode(bot)
  const message = current
    ? `Disable safe mode for "${botName(bot)}"? Bot will resume normal trading.`
    : `Enable safe mode for "${botName(bot)}"? Bot will pause adding new lots. All open trades will be closed.`
  return { current, question: { title: current ? 'Disable Safe Mode' : 'Enable Safe Mode', message, color: 'warning' } }
}
