import { confirmAction } from '@/shared/steps/confirmAction'
import type { Draft } from './useDraft'

/** A text that would be lost, with what is known of its way to the service. */
export type Unsaved = Pick<Draft, 'isWritten'> & Partial<Pick<Draft, 'isBack' | 'isSending' | 'isTried' | 'clear'>>

/** Tells a user whether their text has reached the service. */
export function fateOf({ isSending, isTried }: Unsaved): string {
  if (isSending?.value) return 'It is still being sent.'
  if (!isTried?.value) return 'It has not been sent or saved.'
  return 'The service never answered when you sent it, so it may have arrived: look before you send it again.'
}

/** Asks before written text is thrown away. Tells whether it may go; where nothing is written, no question is asked. */
export const mayDiscard = async (draft: Unsaved): Promise<boolean> =>
  !draft.isWritten.value ||
  confirmAction({
    title: 'Discard what you have written?',
    message: fateOf(draft),
    ok: 'Discard',
    cancel: 'Go on writing',
    danger: true,
  })
