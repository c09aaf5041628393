import { Notify, type QNotifyCreateOptions } from 'quasar'

type NoticeOptions = Pick<QNotifyCreateOptions, 'caption' | 'timeout' | 'actions' | 'icon' | 'group'>

/** A notice at the top of the screen. Its text is text, never markup. */
export function notify(
  type: 'positive' | 'negative' | 'warning' | 'info',
  message: string,
  options: NoticeOptions = {},
): void {
  Notify.create({ position: 'top', textColor: 'white', ...options, type, message, html: false })
}
