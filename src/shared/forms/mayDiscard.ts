import { confirmAction } from '@/shared/steps/confirmAction'
import type { Draft } from './useDraft'

/** What would be lost. */
export type Unsaved = Pick<Draft, 'isWritten'> & Partial<Pick<Draft, 'isBack' | 'isSending' | 'isTried' | 'clear'>>

/** What has become of it so far. */
export function fateOf({ isSending, isTried }: Unsaved): string {
  if (isSending?.value) return 'It is still being sent.'
  if (!isTried?.value) return 'It has not been sent or saved.'
  return 'The service never answered when you sent it, so it may have arrived: look before you send it again.'
}

/** Asks before it goes, where there is anything. */
export const mayDiscard = async (draft: Unsaved): Promise<boolean> =>
  !draft.isWritten.value ||
  confirmAction({
    title: 'Discard what you have written?',
    message: fateOf(draft),
    ok: 'Discard',
    cancel: 'Go on writing',
    danger: true,
  })
