import type { PlaygroundExecuteResult, TradeAnswer } from '@/types/playground'
import type { PlaygroundPaths } from '@/types/remote/paths/playgrounds'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound, Refusal } from '../http/refusal'
import { brokerCall, callCatalogue } from '../world/brokerCalls'
import { hasSession } from '../world/brokerAccounts'
import { isStaff } from '../world/people'
import type { Position } from '../world/positions'
import { instrumentWith, suggested, toInstrumentRow, tradable } from '../world/playgrounds'
import { isRunning } from '../world/servers'
import { tookAt, tryOrder } from '../world/testOrders'
import { openTestTrade, testConditions, testTrades, toPlaygroundBot, toPlaygroundTrade } from '../world/testTrades'
import { toTraderManager, traderManagerOf } from '../world/traderManagers'
import { closePosition, removePosition } from '../world/trading'
import { pageOf } from './lists'

/** A refusal with the details that playgrounds show beside the message. */
const refused = (status: number, { error, ...more }: PlaygroundExecuteResult | TradeAnswer) =>
  Response.json({ success: false, error, ...more }, { status })

function accountsIn({ world }: Call) {
  return world.brokerAccounts.flatMap((account) => {
    const owner = world.person(account.userId)
    if (!owner) return []
    const { id, name, providerId } = account
    const { id: user_id, name: user_name, email: user_email } = owner
    return [{ id, name, provider_uid: providerId, user_id, user_name, user_email, is_admin: isStaff(owner) }]
  })
}

const accountWith = ({ world }: Call, id: number | null) => world.brokerAccounts.find((account) => account.id === id)

/** Instruments to choose from. Each playground asks for them at a path of its own. */
const suggestions = ({ world }: Call) => ({ derivatives: suggested(world).map((one) => toInstrumentRow(world, one)) })

function search({ world, args }: Call) {
  const wanted = (args.text('q') ?? '').toLowerCase()
  const found = tradable(world).filter(({ name, script }) => `${name}\n${script}`.toLowerCase().includes(wanted))
  return { derivatives: found.slice(0, args.number('limit') ?? 30).map((one) => toInstrumentRow(world, one)) }
}

function placeOrder(call: Call) {
  const { world, args } = call
  const account = accountWith(call, args.number('demate_account_id'))
  if (!account) return refused(422, { success: false, error: 'This account is unknown.', error_class: 'NoAccount' })
  return tryOrder(world, {
    account,
    script: args.text('derivative_script'),
    type: args.text('order_type'),
    price: args.number('price') ?? 0,
    request: args.fields,
  })
}

function botIn({ world, args }: Call) {
  const bot = world.bots.find(({ id }) => id === args.number('bot_id'))
  if (!bot) throw notFound('Bot')
  return bot
}

function contractIn({ world, args }: Call) {
  const contract = instrumentWith(world, args.text('derivative_script'))?.contract
  if (!contract) throw new Refusal(422, { error: 'This instrument can’t be traded.' })
  return contract
}

function openTrade(call: Call) {
  const { world, args } = call
  const lots = args.number('unit') ?? 0
  if (!Number.isInteger(lots) || lots < 1 || lots > 10) return refused(422, { error: 'The lots are 1 to 10.' })
  const order = { bot: botIn(call), contract: contractIn(call), lots, isSell: args.text('type') === 'sell' }
  return openTestTrade(world, order)
}

function testTrade(call: Call) {
  const bot = botIn(call)
  if (!traderManagerOf(call.world, bot)) return refused(422, { error: 'No trader manager looks after this bot.' })
  return testConditions(call.world, bot, contractIn(call))
}

function tradeWith({ world }: Call, id: string | null): Position {
  const position = testTrades(world, null).find((one) => String(one.id) === id)
  if (!position) throw notFound('Trade')
  return position
}

function closeTrade(call: Call) {
  const { world, args } = call
  const position = tradeWith(call, args.text('trade_id'))
  if (position.closedAt !== null) return { success: false, error: 'This trade is already closed.' }
  closePosition(world, position, world.time())
  return { success: true, trade: toPlaygroundTrade(world, position) }
}

function callBroker(call: Call) {
  const { world, args } = call
  const asked = brokerCall(args.text('method') ?? '')
  const account = accountWith(call, args.number('account_id'))
  const execution_time_ms = tookAt(world, 0)
  const refuse = (error_class: string, error: string) =>
    refused(422, { success: false, error, error_class, execution_time_ms })
  if (!asked) return refuse('UnknownMethod', 'The broker has no such call.')
  if (account && !hasSession(world, account)) return refuse('SessionExpired', 'The session at the broker has ended.')
  const request = { world, params: args.fields.params as Record<string, unknown> }
  if (asked.run) return { success: true, data: asked.run(request), execution_time_ms }
  if (!account) return refuse('NoAccount', 'This call needs an account.')
  return { success: true, data: asked.runFor?.(account, request), execution_time_ms }
}

export const playgroundPaths: ServesPaths<keyof PlaygroundPaths> = {
  'GET /admin/order-manager-playground/derivatives/suggestions': suggestions,
  'GET /admin/order-manager-playground/derivatives/search': search,
  'GET /admin/order-manager-playground/accounts': (call) => ({ accounts: accountsIn(call) }),
  'GET /admin/order-manager-playground/history': ({ world, args }) => {
    const { data, meta } = pageOf(world.playgrounds.attempts, args, 100)
    return { data, total: meta.total, last_page: meta.last_page }
  },
  'POST /admin/order-manager-playground/execute': placeOrder,

  'GET /admin/trade-manager-playground/derivatives/suggestions': suggestions,
  'GET /admin/trade-manager-playground/derivatives/search': search,
  'GET /admin/trade-manager-playground/bots': ({ world }) => ({
    bots: world.bots.map((bot) => toPlaygroundBot(world, bot)),
  }),
  'GET /admin/trade-manager-playground/trades': ({ world, args }) => {
    const trades = testTrades(world, args.number('bot_id')).slice(0, args.number('limit') ?? 100)
    return { trades: trades.map((position) => toPlaygroundTrade(world, position)) }
  },
  'GET /admin/trade-manager-playground/trader-manager/:id': ({ world, at }) => {
    const manager = world.traderManagers.find(({ id }) => String(id) === at.id)
    if (!manager) throw notFound('Trader manager')
    return { trader_manager: { ...toTraderManager(world, manager), is_online: isRunning(world, manager) } }
  },
  'POST /admin/trade-manager-playground/open-trade': openTrade,
  'POST /admin/trade-manager-playground/test-trade': testTrade,
  'POST /admin/trade-manager-playground/close-trade': closeTrade,
  'DELETE /admin/trade-manager-playground/trades/:id': (call) => {
    removePosition(call.world, tradeWith(call, call.at.id))
    return { success: true }
  },
  'DELETE /admin/trade-manager-playground/trades': ({ world, args }) => {
    const trades = testTrades(world, args.number('bot_id'))
    for (const position of trades) removePosition(world, position)
    return { message: `${trades.length} trade(s) deleted` }
  },

  'GET /admin/upstox-playground/derivatives/suggestions': suggestions,
  'GET /admin/upstox-playground/derivatives/search': search,
  'GET /admin/upstox-playground/accounts': (call) => ({ accounts: accountsIn(call) }),
  'GET /admin/upstox-playground/methods': () => ({ categories: callCatalogue() }),
  'GET /admin/upstox-playground/derivatives/defaults': ({ world }) => {
    const rows = suggested(world).map((one) => toInstrumentRow(world, one))
    return { defaults: { indices: rows.filter((row) => row.is_index), options: rows.filter((row) => !row.is_index) } }
  },
  'POST /admin/upstox-playground/execute': callBroker,
}
