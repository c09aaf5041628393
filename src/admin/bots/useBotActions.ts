import { remoteCall } from '@/app/remoteCall'
import { always, apiErrorMessage } from '@/shared/answers/failures'
import { botName } from '@/shared/formats/botName'
import { userName } from '@/shared/formats/userNames'
import type { Question } from '@/shared/steps/confirmAction'
import { useAction } from '@/shared/steps/useAction'
import { useImpersonate } from '@/stores/useImpersonate'
import type { Bot } from '@/types/bot'
import type { AdminBotRow } from '@/types/remote/admin/bots'
import type { RowAction } from '@/ui/RowActions.vue'
import { isInSafeMode } from './figures'

/** A change that a button in a bot's row makes. */
interface BotChange {
  data: Partial<Bot>
  done: string
  failed: (error: unknown) => string
  ask?: Question
}

const statusChange = ({ status }: AdminBotRow): BotChange => ({
  data: { status: !status },
  done: status ? 'Bot deactivated' : 'Bot activated',
  failed: always('Failed to update bot status'),
})

const safeModeChange = (bot: AdminBotRow): BotChange => ({
  // Despite its name, `hasPauseNewLotAdd` is true while lots may be added: to leave safe mode, true is sent.
  data: { hasPauseNewLotAdd: isInSafeMode(bot) },
  done: isInSafeMode(bot) ? 'Safe mode disabled' : 'Safe mode enabled',
  failed: always('Failed to update bot safe mode'),
})

/** Tells a bot by its number and owner, since many bots have the same name. */
function whichOf({ id, userId, userName: name }: AdminBotRow): string {
  const owner = name || (userId && userName({ id: userId }))
  return `(Bot #${id}${owner ? ` of ${owner}` : ''})`
}

const liveChange = (bot: AdminBotRow): BotChange => ({
  data: { isLive: !bot.isLive },
  done: bot.isLive ? 'Switched to paper mode' : 'Switched to live mode',
  failed: (error) => apiErrorMessage(error, 'Failed to update bot live status'),
  ask: bot.isLive
    ? {
        title: 'Switch to Paper',
        message: `Switch "${botName(bot)}" to paper trading? Any open live orders will be closed. ${whichOf(bot)}`,
        ok: 'Switch to Paper',
        color: 'grey-7',
      }
    : {
        title: 'Enable Live Trading',
        message: `Switch "${botName(bot)}" to LIVE trading? ${whichOf(bot)}`,
        ok: 'Go Live',
        color: 'positive',
      },
})

/**
 * Makes the buttons of a row, for its bot and the bot's owner. `reload` loads the list, and tells whether that worked.
 */
export function useBotActions(reload: () => Promise<boolean>) {
  const change = useAction(
    ({ id: botId }: AdminBotRow, { data }: BotChange) =>
      remoteCall('admin', 'updateUserBot', { data: { botId, botData: data } }),
    {
      ask: (_bot, { ask }) => ask ?? '',
      done: (_answer, _bot, { done }) => done,
      failed: (error, _bot, { failed }) => failed(error),
      record: 'bot',
      shows: reload,
    },
  )
  const impersonate = useImpersonate({ failed: always('Failed to impersonate user'), escapable: false })

  return (bot: AdminBotRow): RowAction[] => {
    const { status, isLive, userId } = bot
    const isSafe = isInSafeMode(bot)
    const owner = userId ? { id: userId, name: bot.userName ?? undefined } : undefined
    const busy = change.isBusy(bot)
    const actions: RowAction[] = [
      {
        name: status ? 'Stop bot' : 'Start bot',
        icon: status ? 'pause' : 'play_arrow',
        tone: status ? 'warn' : 'profit',
        main: true,
        busy,
        run: () => change.run(bot, statusChange(bot)),
      },
      {
        name: isLive ? 'Switch to paper' : 'Go live',
        icon: isLive ? 'description' : 'bolt',
        disable: busy,
        run: () => change.run(bot, liveChange(bot)),
      },
    ]
    if (status) {
      actions.push({
        name: isSafe ? 'Disable safe mode' : 'Enable safe mode',
        icon: isSafe ? 'shield' : 'add_moderator',
        disable: busy,
        run: () => change.run(bot, safeModeChange(bot)),
      })
    }
    actions.push({ name: 'Open bot', icon: 'visibility', to: `/admin/bots/${bot.id}` })
    if (!owner) return actions
    actions.push({ name: 'Open owner', icon: 'person', to: `/admin/users/${owner.id}` })
    actions.push({
      name: 'Impersonate owner',
      icon: 'login',
      busy: impersonate.isBusy(owner),
      run: () => impersonate.run(owner),
    })
    return actions
  }
}
