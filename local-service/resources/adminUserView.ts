import { formatTime } from '@/shared/formats/times'
import type { AdminUserViewMethods } from '@/types/remote/admin/userView'
import type { UserTroubleshootData, UserViewData } from '@/types/userView'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import type { Serves } from '../http/serves'
import { walletOf } from '../world/billing/wallet'
import { positionsByBot, toBot } from '../world/botRecord'
import { viewedBot } from '../world/botSettings'
import { dayNumber, isoText } from '../world/calendar'
import { lookCloser } from '../world/closerLook'
import { contractName } from '../world/contracts'
import { openedIn } from '../world/figures'
import { fundsOf, NO_ACCOUNT } from '../world/funds'
import { toOrderManager } from '../world/orderManagers'
import { periodOf } from '../world/periods'
import { pnlAt, type Position } from '../world/positions'
import { money } from '../world/random'
import { removePosition } from '../world/trading'
import { reportOf, storageOf } from '../world/userReport'
import { toUserRecord, toUserRow } from '../world/userRecord'
import type { World } from '../world/world'
import { named } from './adminUsers'
import { staffOnly } from './staffOnly'

const RECENT_TRADES = 20
const RECENT_EVENTS = 30

const latestFirst = (positions: Position[]) => [...positions].sort((one, other) => other.openedAt - one.openedAt)
const today = (world: World) => periodOf(dayNumber(world.time()), 'today', null, null)

function getUserViewData(call: Call): { data: UserViewData } {
  const { world } = call
  const person = named(call)
  lookCloser(world, person)
  const { id } = person
  const positions = world.positionsOf(id)
  const byBot = positionsByBot(positions)
  const bots = world.botsOf(id).map((bot) => toBot(world, bot, byBot.get(bot) ?? [], today(world)))
  const wallet = walletOf(world, person)
  return {
    data: {
      user: {
        ...toUserRecord(world, toUserRow(world, person)),
        can_receive_mail: person.channel !== 'telegram',
        main_wallet_balance: wallet.main_wallet.balance,
        reward_wallet_balance: wallet.reward_balance,
        demateAccounts: world.brokerAccountsOf(id).map(({ id, name }) => ({ id, name })),
      },
      report: reportOf(world, openedIn(positions, today(world))),
      overallReport: reportOf(world, positions),
      bots,
      botsCount: bots.length,
      trades: latestFirst(positions)
        .slice(0, RECENT_TRADES)
        .map((position) => ({
          id: position.id,
          totalPNL: pnlAt(position, world.prices, world.time()),
          derivativeName: contractName(position.contract),
          botName: position.bot.name,
          created_at: isoText(position.openedAt),
        })),
      orderManagers: world.orderManagers
        .filter(({ userId }) => userId === id)
        .map((manager) => toOrderManager(world, manager)),
      storage: storageOf(world, id),
    },
  }
}

function getUserTroubleshootData(call: Call): { data: UserTroubleshootData } {
  const { world, sessions } = call
  const { id } = named(call)
  const tokens = sessions.of(id)
  const conversations = world.conversations.filter(({ userId }) => userId === id)
  const events = [
    ...tokens.map(({ startedAt }) => ({ type: 'login', path: '/login', at: startedAt })),
    ...latestFirst(world.positionsOf(id))
      .slice(0, RECENT_EVENTS)
      .map((position) => ({ type: 'trade_opened', path: `/trades/${position.id}`, at: position.openedAt })),
  ]
  return {
    data: {
      tokenCount: tokens.length,
      tokens: tokens.map(({ id, usedAt }) => ({
        id,
        name: 'auth_token',
        abilities: ['*'],
        last_used_at: usedAt === null ? null : isoText(usedAt),
        last_used_at_display: usedAt === null ? 'Never' : formatTime(usedAt),
      })),
      open_conversations_count: conversations.filter(({ status }) => status !== 'closed').length,
      total_conversations_count: conversations.length,
      support_conversations: conversations.map(({ id, subject, status, updated_at = '', last_message }) => ({
        id,
        subject,
        status,
        latest_message: last_message,
        updated_at_display: formatTime(updated_at),
      })),
      recent_activity: events
        .sort((one, other) => other.at - one.at)
        .slice(0, RECENT_EVENTS)
        .map(({ type, path, at }, place) => ({ id: place + 1, type, path, occurred_at_display: formatTime(at) })),
    },
  }
}

function resetUserPassword(call: Call) {
  const { args, sessions } = call
  const person = named(call)
  const { password, password_confirmation } = args.fields
  check({
    password: (args.text('password') ?? '').length < 8 && 'The password needs at least 8 characters.',
    password_confirmation: password !== password_confirmation && 'The passwords do not match.',
  })
  const revoked_sessions = sessions.of(person.id).length
  sessions.revokeAll(person.id)
  person.password = String(password)
  return { success: true, data: { revoked_sessions } }
}

function sendUserPasswordResetLink(call: Call) {
  const { email, channel } = named(call)
  if (channel === 'telegram') return { success: false, message: 'This user has no e-mail address.' }
  return { success: true, message: `Password reset link sent to ${email}` }
}

function addUserMainWalletBalance(call: Call) {
  const { world, args } = call
  const { id } = named(call)
  const amount = money(args.number('amount') ?? 0)
  check({ amount: amount <= 0 && 'The amount must be at least ₹0.01.' })
  world.walletCredits.set(id, money((world.walletCredits.get(id) ?? 0) + amount))
  return { success: true }
}

function fetchUserFunds(call: Call) {
  const funds = fundsOf(call.world, named(call).id)
  if (!funds) return { data: { error: true, message: NO_ACCOUNT } }
  const { available, usedMargin, totalBalance, minimumToTrade } = funds
  return {
    data: {
      funds,
      lastFunds: {
        available_margin: available,
        used_margin: usedMargin,
        total_balance: totalBalance,
        has_enough_funds: available >= minimumToTrade,
        funds_error: null,
      },
    },
  }
}

function remove(world: World, positions: Position[]) {
  for (const position of positions) removePosition(world, position)
  return { data: { deletedCount: positions.length, message: `${positions.length} trades deleted` } }
}

function resetUserBotTrades({ world, user, args }: Call) {
  const positions = world.positionsOfBot(viewedBot(world, user, args.number('botId')))
  return remove(world, args.text('resetType') === 'all' ? positions : openedIn(positions, today(world)))
}

function deleteUserBotTradesByDate(call: Call) {
  const { world, args } = call
  const from = args.text('startDate')
  const to = args.text('endDate') ?? args.text('startDate')
  check({ startDate: (!from || !to || from > to) && 'Give a date, or a range of dates in their order.' })
  const botIds = args.list('botIds')
  const positions = world
    .positionsOf(named(call).id)
    .filter(({ bot }) => !botIds || botIds.map(Number).includes(bot.id))
  return remove(world, openedIn(positions, periodOf(0, null, from, to)))
}

/** The staff's view of a single user. */
export const adminUserView: Serves<'admin', keyof AdminUserViewMethods> = staffOnly({
  getUserViewData: { flat: getUserViewData },
  getUserTroubleshootData: { flat: getUserTroubleshootData },
  resetUserPassword: { nested: resetUserPassword },
  sendUserPasswordResetLink: { nested: sendUserPasswordResetLink },
  addUserMainWalletBalance: { nested: addUserMainWalletBalance },
  fetchUserFunds: { nested: fetchUserFunds },
  resetUserBotTrades: { nested: resetUserBotTrades },
  deleteUserBotTradesByDate: { nested: deleteUserBotTradesByDate },
})
