import { apiErrorMessage } from '@/shared/answers/failures'
import type { Question } from '@/shared/steps/confirmAction'
import { useAction } from '@/shared/steps/useAction'
import { startProgram, stopProgram } from './api'

export type Wish = 'start' | 'stop' | 'force'

const DONE: Record<Wish, string> = { start: 'started', stop: 'stopped', force: 'force-stopped' }

/** The question before a step. A forced stop asks in a dialog of its own, which also wants the reason. */
function questionOf(name: string, wish: Wish): Question | string {
  if (wish === 'force') return ''
  if (wish === 'start') {
    return {
      title: `Start ${name}?`,
      message: 'The program will start immediately. Start is only allowed outside market hours.',
      ok: 'Start',
      color: 'positive',
    }
  }
  return {
    title: `Stop ${name}?`,
    message: 'Only allowed outside market hours and when the program has no job in flight.',
    ok: 'Stop',
    color: 'warning',
    danger: true,
  }
}

/** Starts and stops programs. Each program takes only one step at a time. */
export const useProgramActions = (load: () => Promise<boolean>) =>
  useAction<[name: string, wish: Wish, reason?: string], unknown>(
    (name, wish, reason) => (wish === 'start' ? startProgram(name) : stopProgram(name, reason)),
    {
      ask: questionOf,
      done: (_, name, wish) => `${name} ${DONE[wish]}`,
      failed: (error, name, wish) => apiErrorMessage(error, `Could not ${wish === 'start' ? 'start' : 'stop'} ${name}`),
      shows: load,
    },
  )
