import { Notify, type QNotifyCreateOptions } from 'quasar'
import { onSessionEnd } from '@/shared/loads/sessionGuard'

type NoticeOptions = Pick<QNotifyCreateOptions, 'caption' | 'timeout' | 'actions' | 'icon' | 'group'>

/** Options of a notice that must not be missed: it stays until it is read. */
export const STAYS: NoticeOptions = { timeout: 0, actions: [{ label: 'OK', color: 'white' }] }

/**
 * A notice at the top of the screen. Its text is text, never markup. One that stays until it is read goes with the
 * session, since it isn't meant for whoever signs in next.
 */
export function notify(...notice: Parameters<typeof passingNotice>): void {
  passingNotice(...notice)
}

/** Shows a notice that may be out of date before its time is up, and returns a function that takes it away. */
export function passingNotice(
  type: 'positive' | 'negative' | 'warning' | 'info',
  message: string,
  options: NoticeOptions = {},
): () => void {
  const takeBack = Notify.create({ position: 'top', textColor: 'white', ...options, type, message, html: false })
  if (options.timeout === 0) onSessionEnd(takeBack)
  return takeBack
}
