import type { AppPlugin } from '@capacitor/app'
import { isAnythingOpen } from '@/shared/page/isAnythingOpen'

/**
 * Lets an Android phone's Back button leave the phone app on its first page, where the kit would only go back to a page
 * that there isn't. The kit closes an open dialog, so this has to listen first, to see it still open.
 */
export function backButtonBoot(): void {
  const { Capacitor } = window as { Capacitor?: { Plugins?: { App?: AppPlugin } } }
  const app = Capacitor?.Plugins?.App
  void app?.addListener('backButton', ({ canGoBack }) => {
    if (!canGoBack && !isAnythingOpen()) void app.minimizeApp()
  })
}
