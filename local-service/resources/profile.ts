import type { ProfileMethods } from '@/types/remote/profile'
import { isRecord } from '@/shared/answers/rows'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import type { Serves } from '../http/serves'
import { dayNumber } from '../world/calendar'
import { isOpen, openedIn } from '../world/figures'
import { toSessionUser } from '../world/people'
import type { Position } from '../world/positions'
import { closePosition, removePosition } from '../world/trading'
import { checkedPassword } from './session'

const getReferralCode = ({ user, origin }: Call) => {
  const referCode = `ORVIX${user.id}`
  return { data: { referCode, telegramReferralLink: `${origin}/auth/telegram?start=${referCode}` } }
}

function updateProfile({ user, args }: Call) {
  const name = args.text('name') ?? ''
  check({ name: !name && 'The name is required.' })
  user.name = name
  return { data: { user: toSessionUser(user) } }
}

function updateSettings({ user, args }: Call) {
  const { settings } = args.fields
  const type = args.text('type')
  check({ type: type !== 'global' && type !== 'view' && 'Unknown settings.', settings: !isRecord(settings) && 'None.' })
  if (isRecord(settings)) user.settings = { ...user.settings, [String(type)]: settings }
  return { success: true }
}

const wrongPassword = ({ user, args }: Call) =>
  args.fields.current_password !== user.password && 'The current password is incorrect.'

function updatePassword(call: Call) {
  const { new_password: password, new_password_confirmation: password_confirmation } = call.args.fields
  call.user.password = checkedPassword({ password, password_confirmation }, { current_password: wrongPassword(call) })
  return { success: true }
}

const disconnect = (link: 'google_id' | 'telegram_id') => (call: Call) => {
  check({ current_password: wrongPassword(call) })
  call.user[link] = null
  return { data: { user: toSessionUser(call.user) } }
}

function closeAllOpenTrades({ world, user }: Call) {
  const open = world.positionsOf(user.id).filter(isOpen)
  for (const position of open) closePosition(world, position, world.time())
  return { data: { message: open.length ? `${open.length} open trades closed` : 'You have no open trades' } }
}

const reset = (doomed: (call: Call) => Position[]) => (call: Call) => {
  const trades = doomed(call)
  for (const position of trades) removePosition(call.world, position)
  return { data: { message: `${trades.length} trades deleted` } }
}

const allTrades = ({ world, user }: Call) => world.positionsOf(user.id)

function todaysTrades(call: Call) {
  const today = dayNumber(call.world.time())
  return openedIn(allTrades(call), { from: today, to: today })
}

export const profileMethods: Serves<'users', keyof ProfileMethods> = {
  getReferralCode: { flat: getReferralCode },
  updateProfile: { flat: updateProfile },
  getSettings: { flat: ({ user }) => ({ data: { settings: user.settings } }) },
  updateSettings: { flat: updateSettings },
  updatePassword: { flat: updatePassword },
  disconnectGoogle: { flat: disconnect('google_id') },
  disconnectTelegram: { flat: disconnect('telegram_id') },
  closeAllOpenTrades: { flat: closeAllOpenTrades },
  resetTodayTrades: { flat: reset(todaysTrades) },
  resetAllTrades: { flat: reset(allTrades) },
  resetAllBotTrades: { flat: reset(allTrades) },
}
