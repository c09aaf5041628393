import { confirmAction } from './confirmAction'
import type { Draft } from './useDraft'

/** What would be lost. */
export type Unsaved = Pick<Draft, 'isWritten'> & Partial<Pick<Draft, 'isBack' | 'isTried' | 'clear'>>

/** Asks before it goes, where there is anything. */
export const mayDiscard = async ({ isWritten }: Pick<Unsaved, 'isWritten'>): Promise<boolean> =>
  !isWritten.value ||
  confirmAction({
    title: 'Discard what you have written?',
    message: 'It has not been sent or saved.',
    ok: 'Discard',
    cancel: 'Go on writing',
    danger: true,
  })
