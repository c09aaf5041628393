import { Hono } from 'hono'
import type { PlaygroundExecuteResult, TradeAnswer } from '@/types/playground'
import { callOf, type Call, type Env } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import { brokerCall, callCatalogue } from '../world/brokerCalls'
import { hasSession } from '../world/brokerAccounts'
import { isStaff } from '../world/people'
import { instrumentWith, suggested, toInstrumentRow, tradable } from '../world/playgrounds'
import { isRunning } from '../world/servers'
import { tookAt, tryOrder } from '../world/testOrders'
import { openTestTrade, testConditions, testTrades, toPlaygroundBot, toPlaygroundTrade } from '../world/testTrades'
import { toTraderManager, traderManagerOf } from '../world/traderManagers'
import { closePosition, removePosition } from '../world/trading'
import { pageOf } from './lists'
import { forStaff } from './staffOnly'

/** A refusal that tells more than its message. */
const refused = (status: number, { error, ...more }: PlaygroundExecuteResult | TradeAnswer) =>
  Response.json({ success: false, error, ...more }, { status })

/** Every playground has its own way to the instruments. */
const instruments = () =>
  new Hono<Env>()
    .use(forStaff)
    .get('/derivatives/suggestions', (context) => {
      const { world } = callOf(context)
      return context.json({ derivatives: suggested(world).map((one) => toInstrumentRow(world, one)) })
    })
    .get('/derivatives/search', (context) => {
      const { world, args } = callOf(context)
      const wanted = (args.text('q') ?? '').toLowerCase()
      const found = tradable(world).filter(({ name, script }) => `${name}\n${script}`.toLowerCase().includes(wanted))
      return context.json({
        derivatives: found.slice(0, args.number('limit') ?? 30).map((one) => toInstrumentRow(world, one)),
      })
    })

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

export const orderPlayground = instruments()
  .get('/accounts', (context) => context.json({ accounts: accountsIn(callOf(context)) }))
  .get('/history', (context) => {
    const { world, args } = callOf(context)
    const { data, meta } = pageOf(world.playgrounds.attempts, args, 100)
    return context.json({ data, total: meta.total, last_page: meta.last_page })
  })
  .post('/execute', (context) => {
    const call = callOf(context)
    const { world, args } = call
    const account = accountWith(call, args.number('demate_account_id'))
    if (!account) return refused(422, { success: false, error: 'This account is unknown.', error_class: 'NoAccount' })
    const order = { account, script: args.text('derivative_script'), type: args.text('order_type') }
    return context.json(tryOrder(world, { ...order, price: args.number('price') ?? 0, request: args.fields }))
  })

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

export const tradePlayground = instruments()
  .get('/bots', (context) => {
    const { world } = callOf(context)
    return context.json({ bots: world.bots.map((bot) => toPlaygroundBot(world, bot)) })
  })
  .get('/trades', (context) => {
    const { world, args } = callOf(context)
    const trades = testTrades(world, args.number('bot_id')).slice(0, args.number('limit') ?? 100)
    return context.json({ trades: trades.map((position) => toPlaygroundTrade(world, position)) })
  })
  .get('/trader-manager/:id', (context) => {
    const { world } = callOf(context)
    const manager = world.traderManagers.find(({ id }) => String(id) === context.req.param('id'))
    if (!manager) throw notFound('Trader manager')
    return context.json({
      trader_manager: { ...toTraderManager(world, manager), is_online: isRunning(world, manager) },
    })
  })
  .post('/open-trade', (context) => {
    const call = callOf(context)
    const { world, args } = call
    const lots = args.number('unit') ?? 0
    if (!Number.isInteger(lots) || lots < 1 || lots > 10) return refused(422, { error: 'The lots are 1 to 10.' })
    const order = { bot: botIn(call), contract: contractIn(call), lots, isSell: args.text('type') === 'sell' }
    return context.json(openTestTrade(world, order))
  })
  .post('/test-trade', (context) => {
    const call = callOf(context)
    const bot = botIn(call)
    if (!traderManagerOf(call.world, bot)) return refused(422, { error: 'No trader manager looks after this bot.' })
    return context.json(testConditions(call.world, bot, contractIn(call)))
  })
  .post('/close-trade', (context) => {
    const { world, args } = callOf(context)
    const [position] = testTrades(world, null).filter(({ id }) => id === args.number('trade_id'))
    if (!position) throw notFound('Trade')
    if (position.closedAt !== null) return context.json({ success: false, error: 'This trade is already closed.' })
    closePosition(world, position, world.time())
    return context.json({ success: true, trade: toPlaygroundTrade(world, position) })
  })
  .delete('/trades/:id', (context) => {
    const { world } = callOf(context)
    const [position] = testTrades(world, null).filter(({ id }) => String(id) === context.req.param('id'))
    if (!position) throw notFound('Trade')
    removePosition(world, position)
    return context.json({ success: true })
  })
  .delete('/trades', (context) => {
    const { world, args } = callOf(context)
    const trades = testTrades(world, args.number('bot_id'))
    for (const position of trades) removePosition(world, position)
    return context.json({ success: true, message: `${trades.length} trade(s) deleted` })
  })

export const brokerPlayground = instruments()
  .get('/accounts', (context) => context.json({ accounts: accountsIn(callOf(context)) }))
  .get('/methods', (context) => context.json({ categories: callCatalogue() }))
  .get('/derivatives/defaults', (context) => {
    const { world } = callOf(context)
    const rows = suggested(world).map((one) => toInstrumentRow(world, one))
    return context.json({
      defaults: { indices: rows.filter((row) => row.is_index), options: rows.filter((row) => !row.is_index) },
    })
  })
  .post('/execute', (context) => {
    const call = callOf(context)
    const { world, args } = call
    const asked = brokerCall(args.text('method') ?? '')
    const account = accountWith(call, args.number('account_id'))
    const execution_time_ms = tookAt(world, 0)
    const refuse = (error_class: string, error: string) =>
      refused(422, { success: false, error, error_class, execution_time_ms })
    if (!asked) return refuse('UnknownMethod', 'The broker has no such call.')
    if (account && !hasSession(world, account)) return refuse('SessionExpired', 'The session at the broker has ended.')
    const request = { world, params: args.fields.params as Record<string, unknown> }
    if (asked.run) return context.json({ success: true, data: asked.run(request), execution_time_ms })
    if (!account) return refuse('NoAccount', 'This call needs an account.')
    return context.json({ success: true, data: asked.runFor?.(account, request), execution_time_ms })
  })
