import type { GroupName } from '../widgets/settings/groups'

export type Step = 1 | 2 | 3

export const STEPS: readonly { step: Step; label: string; subtitle: string }[] = [
  { step: 1, label: 'Basics', subtitle: 'Name the bot, pick a trading account and the markets it should trade.' },
  { step: 2, label: 'Budget & Risk', subtitle: 'Set the capital and the profit / loss limits the bot must respect.' },
  { step: 3, label: 'Safety & Launch', subtitle: 'Configure safety limits, review the setup and create the bot.' },
]

/** The groups of settings that each step checks, in the order in which their faults are told. */
export const STEP_GROUPS = {
  2: ['capital', 'exits', 'sizing'],
  3: ['orders', 'safeMode', 'timing'],
} as const satisfies Record<number, readonly GroupName[]>
