import { isRecord } from '@/shared/answers/rows'
import { formatNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Trade } from '@/types/trade'
import type { TradeLogData } from '@/types/tradeLog'
import { decisionLabel, decisionText, readableKey } from '../../widgets/logs/decisions'

const REASONS: Partial<Record<string, string>> = {
  market_time_remaining: 'Market close — not enough time remaining',
  target_profit_crossed: 'Target profit crossed',
  target_max_profit_crossed: 'Max target profit crossed',
  opposite_trend_bar_min_profit: 'Bar-min profit crossed with opposite trend',
  opposite_trend_min_profit_stale: 'Min profit crossed and profit fading (opposite trend)',
  opposite_trend_half_target_stale: 'Half target crossed and profit fading (opposite trend)',
  loss_opposite_trend_stale: 'Loss: opposite trend and profit fading',
  loss_opposite_trend_half_target: 'Loss: opposite trend with half target crossed',
  in_harsh_time_no_profit: 'Harsh-time loss exit (never in profit, opposite trend)',
  should_hard_loss_exit: 'Tiered hard loss exit',
  tiered_loss_exit: 'Tiered loss exit',
  is_deep_loss: 'Deep loss exit',
  quick_opposite_exit: 'Quick opposite-trend exit (max loss + strong trend)',
  bare_max_loss_loose_trend: 'Bare max loss + loose opposite trend',
  bare_max_loss_stale_max: 'Bare max loss + stale max',
  candle_erosion_exit: 'Candle erosion exit',
  candle_erosion_loss_exit: 'Candle erosion loss exit',
  has_enough_flags_to_execute_action: 'Enough consecutive flag events',
  bot_half_target_profit_crossed_and_exit_losing_trade: 'Bot half target crossed + losing trade',
  target_profit_cross_and_losing_profit: 'Target profit crossed, profit now fading',
  bot_half_target_and_losing_profit: 'Bot half target crossed + losing profit',
  pnl_below_breakeven_floor: 'Breakeven floor — P&L fell below floor',
  pnl_below_floor: 'Breakeven floor — P&L fell below floor',
  erosion_close_before_floor: 'Profit erosion close before floor',
  aggressiveProfitClose: 'Aggressive min-profit close',
  trailing_stop: 'Trailing stop — profit faded from peak',
  hard_stop_loss: 'Hard stop loss',
  condition_met: 'Strategy condition met',
  unknown: 'Close reason not recorded',
}

/** Conditions that close a trade by themselves; the others only describe the moment. */
const CAUSES = new Set([
  'isTimeRemaining',
  'isTargetProfitCrossed',
  'isTargetMaxProfitCrossed',
  'isHalfTargetProfitCrossed',
  'isMinProfitCrossed',
  'isBarMinProfitCrossed',
  'isOppositeTrend',
  'isOppositeTrendStrong',
  'isMaxFoundLongTimeOrFastDecreasing',
  'inHarshTimeNoInProfitFlagFound',
  'isDeepLoss',
  'quickOppositeExit',
  'bareMaxLossAndLooseTrend',
  'bareMaxLossAndStaleMax',
  'candleErosionExit',
  'hasEnoughFlagsToExecuteAction',
  'botHalfTargetProfitCrossedAndExitLosingTrade',
  'targetProfitCrossAndLosingProfit',
  'botHalfTargetAndLosingProfit',
])

/** Values that are not shown: whole data sets, which explain nothing. */
const HIDDEN = new Set(['rawValues', 'allDerivativeData', 'derivativeData', 'exitPlan', 'derivativesData'])

export interface CloseRow {
  name: string
  label: string
  value: string
  tone?: Tone
  /** Whether this condition closed the trade. */
  isMatch?: boolean
}

export interface CloseSummary {
  label: string
  side: 'profit' | 'loss'
  expression?: string
  schemaMatched: boolean
  decisions: CloseRow[]
  flags: CloseRow[]
  /** The strategy's rules as text; undefined when the log has none. */
  schema?: string
  /** Whether an older build wrote the log. Such a log holds no thresholds. */
  isOld: boolean
}

type Values = Record<string, unknown>

const textIn = (value: unknown) => (typeof value === 'string' && value ? value : undefined)
const isPresent = (value: unknown) => value !== null && value !== undefined
const isScalar = (value: unknown) => isPresent(value) && typeof value !== 'object'

function reasonLabel(key: string): string {
  if (Object.hasOwn(REASONS, key)) return REASONS[key] ?? key
  return key.startsWith('trailingStop') ? reasonLabel('trailing_stop') : readableKey(key)
}

function sideOf(inProfit: unknown): 'profit' | 'loss' | undefined {
  if (inProfit === true) return 'profit'
  return inProfit === false ? 'loss' : undefined
}

function decisionTone(value: unknown): Tone | undefined {
  if (value === true) return 'profit'
  return value === false ? 'neutral' : undefined
}

/** Tells why the bot closed the trade, as far as the record says; undefined for an event that closed none. */
export function closeSummary(record: TradeLogData, trade: Trade): CloseSummary | undefined {
  const { closeDiagnostics: diagnostics, closeDecision, breakevenFloor } = record
  const conditions = [record.onProfitCloseConditions, record.onLossCloseConditions].find((one) => one?.schema)
  if (!diagnostics && !conditions) return undefined

  const flags = conditions?.conditionsMet ?? {}
  const cause = Object.keys(flags).find((name) => CAUSES.has(name) && flags[name] === true)
  const reason = [diagnostics?.reason, closeDecision?.reason, breakevenFloor?.reason, cause].map(textIn).find(Boolean)
  const side = [diagnostics?.side, sideOf(flags.inProfit), closeDecision?.side].find(textIn)
  const matched = textIn(diagnostics?.matched?.key) ?? cause
  const values = isRecord(diagnostics?.raw) ? diagnostics.raw : gathered(record, trade, flags)

  return {
    label: textIn(diagnostics?.label) ?? reasonLabel(reason ?? 'unknown'),
    side: side === 'loss' ? 'loss' : 'profit',
    expression: textIn(diagnostics?.matched?.expression),
    schemaMatched: diagnostics?.schemaMatched ?? cause !== undefined,
    decisions: Object.entries(values)
      .filter(([, value]) => isScalar(value) && value !== '')
      .map(([name, value]) => ({
        name,
        label: decisionLabel(name),
        value: decisionText(name, value),
        tone: decisionTone(value),
      })),
    flags: Object.entries(flags)
      .filter(([name, value]) => !HIDDEN.has(name) && isScalar(value))
      .map(([name, value]) => ({
        name,
        label: name,
        value: flagText(value),
        tone: value === true ? 'profit' : 'neutral',
        isMatch: name === matched,
      })),
    schema: conditions ? schemaText(conditions.schema) : undefined,
    isOld: !diagnostics,
  }
}

/** Gathers what an older record tells of the decision, from several places. The first place to name a value wins. */
function gathered({ closeDecision, breakevenFloor, currentRate }: TradeLogData, trade: Trade, flags: Values): Values {
  const values: Values = {}
  const take = (more: Values | null | undefined, isWanted: (value: unknown) => boolean) => {
    for (const [name, value] of Object.entries(more ?? {})) {
      if (isWanted(value) && !Object.hasOwn(values, name)) values[name] = value
    }
  }
  take(closeDecision?.context, isScalar)
  take(breakevenFloor, isScalar)
  take({ currentRate, openLtp: trade.openLtp, totalInvest: trade.totalInvest }, isPresent)
  const shown = Object.entries(flags).filter(([name]) => !HIDDEN.has(name))
  take(Object.fromEntries(shown), (value) => typeof value === 'number' || typeof value === 'boolean')
  return values
}

function flagText(value: unknown): string {
  if (typeof value === 'boolean') return value ? 'True' : 'False'
  return typeof value === 'number' ? formatNumber(value) : String(value)
}

const schemaText = (schema: unknown) => (typeof schema === 'string' ? schema : JSON.stringify(schema, null, 2))
