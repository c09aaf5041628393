/*
 * Sorts the bot settings into titled groups, so that forms and checks can name a group instead of
 * listing keys. The checks look a group up by name, keep its number settings and go through them
 * in the order given here.
 */
import type { SettingKey } from './catalogue'

interface SettingGroup {
  title: string
  caption?: string
  /**
   * The order also decides which fault is told first when several block a save: in `exits`,
   * `maxHedge` is reported before `maxSlipPercentage`.
   */
  keys: readonly SettingKey[]
}

/** Settings that belong together, in the order in which a form shows them. */
export const SETTING_GROUPS = {
  capital: {
    title: 'Capital allocation',
    caption: 'How much money this bot may deploy.',
    keys: ['maxBudgetForBotAction', 'maxBudgetPerScript'],
  },
  exits: {
    title: 'Exit targets',
    caption: 'The bot closes a trade when either limit is hit.',
    keys: ['minProfitPercentage', 'maxHedge', 'maxSlipPercentage'],
  },
  sizing: {
    title: 'Position sizing',
    caption: 'How many positions the bot can hold at once.',
    keys: ['allowedLot', 'allowedOpenPosition'],
  },
  safeMode: {
    title: 'Safe mode',
    caption: 'When either target is hit, the bot stops opening new trades.',
    keys: [
      'safeModeTargetProfit',
      'safeModeTargetLoss',
      'safeModeSlotCount',
      'softTargetProfitPercentage',
      'softTargetHoldMinutes',
      'keepProfitTradesOnSafeMode',
    ],
  },
  launch: {
    title: 'Launch',
    caption: 'Choose whether the bot starts working right away.',
    keys: ['status'],
  },
  orders: { title: 'Orders', keys: ['maxOrderExecute', 'flatTargetProfit', 'riskLevel'] },
  timing: {
    title: 'Strike range & timing',
    keys: ['upperRangeLimit', 'lowerRangeLimit', 'maxHoldingTime', 'checkTimeForExit', 'exitIfLossInLast'],
  },
  permissions: { title: 'Trade permissions', keys: ['isBuyOn', 'isSellOn', 'offWithMarket', 'carryForwardTrade'] },
  automation: {
    title: 'Automation',
    keys: ['hasPauseNewLotAdd', 'isAutoSafeModeOn', 'autoScriptBudget', 'manualTradeOn'],
  },
} as const satisfies Record<string, SettingGroup>

export type GroupName = keyof typeof SETTING_GROUPS

/**
 * The wider return type lets callers read `caption` on groups that have none, and filter `keys` as
 * one list of `SettingKey` whatever the group.
 */
export const settingGroup = (name: GroupName): SettingGroup => SETTING_GROUPS[name]
