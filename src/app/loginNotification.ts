import type { Router } from 'vue-router'
import { logFailure } from '@/shared/answers/failures'
import { isNativeApp } from '@/shared/page/nativeApp'

const ID = 1000
const CHANNEL = 'login-notifications'
const ACTION_TYPE = 'login-actions'

const ACTIONS = [
  { id: 'dashboard', title: 'Home', route: '/dashboard' },
  { id: 'bots', title: 'Bots', route: '/bots' },
  { id: 'trades', title: 'Trades', route: '/trades' },
  { id: 'reports', title: 'Reports', route: '/reports' },
  { id: 'settings', title: 'Settings', route: '/profile' },
]

/**
 * Returns the module, not its plug-in. The phone bridge answers to every name of a plug-in, `then` included, so that an
 * async function which returns the plug-in itself would never settle.
 */
const bridge = () => import('@capacitor/local-notifications')

/** Posts "Welcome back" on the phone, with shortcuts to the main screens. */
export async function showLoginNotification(name: string): Promise<void> {
  if (!isNativeApp()) return
  try {
    const { LocalNotifications } = await bridge()
    const permission = await LocalNotifications.requestPermissions().catch(() => ({ display: 'denied' }))
    if (permission.display !== 'granted') {
      console.info('[LoginNotification] No permission to show notifications')
      return
    }
    await LocalNotifications.cancel({ notifications: [{ id: ID }] })
    await LocalNotifications.schedule({
      notifications: [
        {
          id: ID,
          title: 'Welcome back to Orvix Bot',
          body: `Logged in as ${name}`,
          largeBody: `Successfully logged in as ${name}. Tap an action below to navigate.`,
          channelId: CHANNEL,
          actionTypeId: ACTION_TYPE,
          ongoing: false,
          autoCancel: true,
          // Without `foreground` the phone would not show the notification, since the app is open.
          foreground: true,
          // Otherwise an Android phone may first open its settings and ask to allow exact alarms.
          isExactNotification: false,
          extra: { type: 'login', timestamp: Date.now() },
        },
      ],
    })
    console.info('[LoginNotification] Login notification shown')
  } catch (error) {
    logFailure(error, '[LoginNotification] Failed to show notification:')
  }
}

async function setUp(): Promise<void> {
  const [{ Capacitor }, { LocalNotifications }] = await Promise.all([import('@capacitor/core'), bridge()])
  // An iPhone has no channels, and refuses to make one.
  if (Capacitor.getPlatform() !== 'ios') {
    await LocalNotifications.createChannel({
      id: CHANNEL,
      name: 'Login Notifications',
      description: 'Notifications shown when you log in to Orvix Bot',
      importance: 4,
      visibility: 1,
      vibration: true,
    })
  }
  await LocalNotifications.registerActionTypes({
    // Without `foreground` an iPhone leaves the app in the background.
    types: [{ id: ACTION_TYPE, actions: ACTIONS.map(({ id, title }) => ({ id, title, foreground: true })) }],
  })
}

/** Opens the screen of a tapped shortcut. Returns a function that stops listening. */
export async function listenForLoginNotificationActions(router: Router): Promise<() => void> {
  try {
    await setUp()
  } catch (error) {
    logFailure(error, '[LoginNotification] Failed to setup notifications:')
  }
  try {
    const { LocalNotifications } = await bridge()
    const listener = await LocalNotifications.addListener('localNotificationActionPerformed', (event) => {
      const extra = event.notification.extra as { type?: string } | undefined
      if (extra?.type !== 'login') return
      console.info('[LoginNotification] Action performed:', event.actionId)
      void router.push(ACTIONS.find((action) => action.id === event.actionId)?.route ?? '/dashboard')
    })
    return () => void listener.remove()
  } catch (error) {
    logFailure(error, '[LoginNotification] Failed to setup listener:')
    return () => undefined
  }
}
