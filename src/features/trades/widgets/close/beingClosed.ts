import { notify } from '@/shared/steps/notify'
import { stateOf } from '@/shared/steps/records'
import type { Trade } from '@/types/trade'

/** Tells whether a step on this trade is under way, whichever screen has begun it. */
export const isBeingClosed = ({ id }: Pick<Trade, 'id'>) => stateOf(`trade ${id}`) === 'busy'

/** Tells whether the trade can be closed now. If not, a notice says why. */
export function canBeginClosing(trade: Pick<Trade, 'id'>): boolean {
  if (!isBeingClosed(trade)) return true
  notify('info', 'This trade is being closed already.')
  return false
}
