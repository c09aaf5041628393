import { notify, STAYS } from './notify'

/**
 * Tells that a step was not done since the session had ended. The sign-in page speaks of the session alone, so whoever
 * has just confirmed that step may believe that their trades are closed.
 */
export const tellStepUndone = (): void =>
  notify('negative', 'Your session had ended, so your last step was not done.', STAYS)
