import type { Position } from '../positions'
import { MARKET_LABELS, type MarketLabel, type OptionType } from '../tradeMarkets'

/** Which open trades a quick close picks. */
export interface CloseChoice {
  by: 'profit' | 'market' | 'bot' | 'all'
  status: 'loss' | 'profit'
  optionType: OptionType | 'both'
  market: MarketLabel
  botId: number | null
}

export const firstChoice = (): CloseChoice => ({
  by: 'profit',
  status: 'loss',
  optionType: 'both',
  market: 'NIFTY',
  botId: null,
})

const PICKS: Record<CloseChoice['by'], (position: Position, choice: CloseChoice) => boolean> = {
  profit: ({ pnl }, { status }) => (status === 'profit' ? pnl > 0 : pnl < 0),
  market: ({ likelyMarket }, { market }) => likelyMarket === market,
  bot: ({ trade }, { botId }) => botId !== null && trade.botId === botId,
  all: () => true,
}

export const asksOptionType = ({ by }: CloseChoice) => by === 'profit' || by === 'market'

export function candidatesOf(positions: readonly Position[], choice: CloseChoice): Position[] {
  const isOfType = ({ optionType }: Position) =>
    !asksOptionType(choice) || choice.optionType === 'both' || optionType === choice.optionType
  return positions.filter((position) => PICKS[choice.by](position, choice) && isOfType(position))
}

export function marketsIn(positions: readonly Position[]): MarketLabel[] {
  const held = new Set(positions.map(({ likelyMarket }) => likelyMarket))
  return MARKET_LABELS.filter((label) => held.has(label))
}

export function botsIn(positions: readonly Position[]): { value: number; label: string }[] {
  const bots = new Map<number, string>()
  for (const { trade } of positions) if (trade.botId && trade.botName) bots.set(trade.botId, trade.botName)
  return [...bots]
    .map(([value, label]) => ({ value, label }))
    .sort((one, other) => one.label.localeCompare(other.label))
}
