import { authorHere } from '@/shared/forms/keptDrafts'
import { onSessionEnd } from '@/shared/loads/sessionGuard'
import { notify, STAYS } from './notify'

const UNDONE = 'Your session had ended, so your last step was not done.'
const UNSURE = 'Your session ended before your last step was answered, so it may not have been done.'

/** The person whose session ended last. */
let former = ''
onSessionEnd(() => (former = authorHere()))

/**
 * Tells that a step was not done since the session had ended, or may not have been done where no answer came. The
 * sign-in page speaks of the session alone, so whoever has just confirmed that step may believe that their trades are
 * closed. Somebody else who has signed in since is told nothing.
 */
export function tellStepUndone(isUnsure = false): void {
  if (['', former].includes(authorHere())) notify('negative', isUnsure ? UNSURE : UNDONE, STAYS)
}
