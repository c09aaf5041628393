import type { TradeLog } from '@/types/tradeLog'
import { dateText, isoText, timeText } from './calendar'
import { pnlAt, type Position } from './positions'
import type { World } from './world'

interface Moment {
  type: string
  at: number
}

/** What the bot wrote down about a position, told from the way its price went. Ids rise with time. */
export function logsOf(world: World, position: Position, best: Moment['at'], worst: Moment['at']): TradeLog[] {
  const { contract, closedAt, openedAt } = position
  const pnl = (at: number) => pnlAt(position, world.prices, at)
  const moments: Moment[] = [
    { type: 'OPEN', at: openedAt },
    { type: pnl(best) > 0 ? 'IN_PROFIT' : 'CONTINUE_LOSS', at: best },
    { type: pnl(worst) < 0 ? 'IN_LOSS' : 'LOSING_PROFIT', at: worst },
  ]
  if (closedAt !== null)
    moments.push({ type: position.closedWithSafeMode ? 'CLOSED_WITH_BOT_SAFE_MODE' : 'CLOSE', at: closedAt })

  return moments
    .filter(({ type, at }) => at > openedAt || type === 'OPEN')
    .sort((one, other) => one.at - other.at)
    .map(({ type, at }, place) => {
      const record = {
        type: contract.type,
        underlying: contract.index.symbol,
        currentRate: world.prices.contract(contract, at),
      }
      return {
        id: position.id * 10 + place,
        type,
        count: 1,
        createdAt: isoText(at),
        createdAtDate: dateText(at),
        createdAtTime: timeText(at),
        data: type === 'CLOSE' ? { ...record, closeDiagnostics: reasonFor(pnl(at)) } : { script: record },
      }
    })
}

const reasonFor = (pnl: number) =>
  pnl > 0
    ? { reason: 'target_profit_crossed', label: 'Target profit crossed', side: 'profit', schemaMatched: true }
    : { reason: 'hard_stop_loss', label: 'Hard stop loss', side: 'loss', schemaMatched: true }
