import { shallowRef } from 'vue'
import { pathCall } from '@/app/pathCall'
import { accepted, failureBody, hasUnknownOutcome, logFailure } from '@/shared/answers/failures'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
import type { PlaygroundTrade, TradeAnswer } from '@/types/playground'
import { answerIn, reasonOf } from '../answers'
import { amount } from './bots'

/** The service's answer with the title to show above it. */
export interface TradeActionResult extends TradeAnswer {
  action: 'Trade Opened' | 'Condition Check' | 'Trade Closed' | 'Error'
}

export interface TestTrade {
  bot_id: number
  derivative_script: string
  unit: number
  type: 'buy' | 'sell'
}

/**
 * An order without an answer may still be carried out after the trades have loaded, so only a question can prevent a
 * second one.
 */
const LOST_TRADE = {
  text: UNKNOWN_OUTCOME,
  again: {
    title: 'Open another trade?',
    message:
      'The last order for this bot got no answer and may have been carried out all the same. Look at its trades first. Open this one too?',
    ok: 'Open it',
    danger: true,
  },
}

/** The screen shows each answer as it came, refusals too. */
const AS_IT_CAME = { takesRefusal: true, isVerbatim: true }

const failing = (fallback: string) => (error: unknown) =>
  reasonOf(error, failureBody(error) ? fallback : 'Request failed')

/** The steps that can be taken on trades. `reload` loads the list that shows their results. */
export function useTradeActions(reload: () => Promise<boolean>) {
  const result = shallowRef<TradeActionResult | null>(null)

  const open = async (body: TestTrade) =>
    answerIn(await pathCall('POST /admin/trade-manager-playground/open-trade', { body, ...AS_IT_CAME }))
  const test = async (body: Pick<TestTrade, 'bot_id' | 'derivative_script'>) =>
    answerIn(await pathCall('POST /admin/trade-manager-playground/test-trade', { body, ...AS_IT_CAME }))
  const close = async (trade_id: number) =>
    answerIn(await pathCall('POST /admin/trade-manager-playground/close-trade', { body: { trade_id }, ...AS_IT_CAME }))

  function holdRefusal(error: unknown): never {
    const body = failureBody(error)
    if (body) result.value = { ...body, success: false, action: 'Error' }
    throw error
  }

  const opening = useAction(
    async (botId: number, trade: Omit<TestTrade, 'bot_id'>) => {
      result.value = null
      const answer = await open({ bot_id: botId, ...trade }).catch((error: unknown) => {
        if (!hasUnknownOutcome(error)) return holdRefusal(error)
        result.value = { success: false, error: UNKNOWN_OUTCOME, action: 'Error' }
        throw error
      })
      result.value = { ...answer, action: 'Trade Opened' }
      return answer
    },
    {
      done: ({ trade }) => `Trade #${trade?.id} opened`,
      failed: failing('Trade open failed'),
      record: 'orders of bot',
      shows: reload,
      unsure: LOST_TRADE,
    },
  )

  const testing = useAction(
    async (botId: number, script: string) => {
      result.value = null
      const answer = await test({ bot_id: botId, derivative_script: script }).catch(holdRefusal)
      result.value = { ...answer, action: 'Condition Check' }
      // `success` is left out: it is false where the check advises against the trade, which `useAction` would take for a
      // refusal.
      return answer.hub_check ? { hub_check: answer.hub_check } : answer
    },
    {
      reads: 'each',
      failed: failing('Test failed'),
      then({ hub_check }) {
        if (hub_check?.can_open_trade) notify('positive', 'All conditions pass — trade can be opened')
        else notify('warning', 'Some conditions failed — see details')
      },
    },
  )

  const closing = useAction(
    async ({ id }: PlaygroundTrade) => {
      const answer = await close(id)
      result.value = { ...answer, action: 'Trade Closed' }
      return answer
    },
    {
      done: ({ trade }, { id }) => `Trade #${id} closed. PnL: ${amount(trade?.total_pnl)}`,
      failed: failing('Trade close failed'),
      record: 'trade',
      shows: reload,
      recheck: reload,
    },
  )

  /**
   * Closes trades one after the other. After the first request without an answer, the rest is left alone: each of them
   * might take as long to fail.
   */
  async function closeEach(trades: readonly PlaygroundTrade[]) {
    const sameSession = sessionGuard()
    const failed = new Map<string, number[]>()
    const fail = (reason: string, ids: number[]) => failed.set(reason, [...(failed.get(reason) ?? []), ...ids])
    let closed = 0
    for (const [place, { id }] of trades.entries()) {
      if (!sameSession()) break
      try {
        accepted(await close(id))
        closed += 1
      } catch (error) {
        logFailure(error)
        if (hasUnknownOutcome(error)) {
          fail('No answer, so it may be closed all the same', [id])
          const rest = trades.slice(place + 1).map((trade) => trade.id)
          if (rest.length) fail('Not tried', rest)
          break
        }
        fail(reasonOf(error, 'Trade close failed'), [id])
      }
    }
    const reasons = [...failed].map(([reason, ids]) => `${reason}: ${ids.map((id) => `#${id}`).join(', ')}`)
    return { closed, reasons }
  }

  const closingAll = useAction(closeEach, {
    done: ({ closed, reasons }, { length }) =>
      reasons.length
        ? ['negative', [`Closed ${closed} of ${length} open trades`, ...reasons].join('\n')]
        : ['info', `Closed ${closed} open trade(s)`],
    record: 'trade',
    shows: reload,
  })

  const deleting = useAction(
    ({ id }: PlaygroundTrade) => pathCall('DELETE /admin/trade-manager-playground/trades/:id', { at: { id } }),
    {
      done: (_, { id }) => `Trade #${id} deleted`,
      failed: 'Delete failed',
      record: 'trade',
      shows: reload,
    },
  )

  const cleaning = useAction(
    (_trades: readonly PlaygroundTrade[], botId: number | null) =>
      pathCall('DELETE /admin/trade-manager-playground/trades', { query: botId === null ? {} : { bot_id: botId } }),
    {
      ask: (_trades, botId) => ({
        title: 'Cleanup All Trades',
        message:
          botId === null
            ? 'Delete all trades across all bots? This action cannot be undone.'
            : 'Delete all trades for the selected bot? This action cannot be undone.',
        danger: true,
      }),
      done: (answer) => answer?.message || 'Cleanup complete',
      failed: 'Cleanup failed',
      record: 'trade',
      shows: reload,
    },
  )

  return { result, opening, testing, closing, closingAll, deleting, cleaning }
}
