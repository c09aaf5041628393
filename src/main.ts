import './app/kit.css'
import { promiseTimeout, until } from '@vueuse/core'
import { createPinia } from 'pinia'
import { Dialog, Loading, Notify, Quasar } from 'quasar'
import { createApp } from 'vue'
import App from './app/App.vue'
import { activityBoot } from './app/boot/activityBoot'
import { backButtonBoot } from './app/boot/backButton'
import { busyButtonsBoot } from './app/boot/busyButtons'
import { errorReporterBoot } from './app/boot/errorReporter'
import { httpBoot } from './app/boot/httpBoot'
import { iconFontBoot } from './app/boot/iconFont'
import {
  addressCheckBoot,
  clearSignsBoot,
  composedWordsBoot,
  halfDatesBoot,
  iconStylesheetBoot,
  maskedTextsBoot,
  passiveListenersBoot,
  shownValuesBoot,
  timeLimitsBoot,
} from './app/boot/pageBoot'
import { padPinchesBoot } from './app/boot/padPinches'
import { realtimeBoot } from './app/boot/realtimeBoot'
import { isFirstScreenMissing, staleScreenBoot } from '@/app/boot/staleChunk'
import { tabsBoot } from './app/boot/tabsBoot'
import { doubleClicksBoot } from './app/boot/doubleClicks'
import { translatedTextsBoot } from './app/boot/translatedTexts'
import { askForFirstScreen, createAppRouter } from './app/router/router'
import { afterPaint } from './shared/page/afterPaint'
import { isServiceSilent } from './stores/sessionCheck'

addressCheckBoot()
timeLimitsBoot()
passiveListenersBoot()
doubleClicksBoot()
translatedTextsBoot()
shownValuesBoot()
busyButtonsBoot()
backButtonBoot()

const router = createAppRouter()
askForFirstScreen(router)

const app = createApp(App)
app.use(createPinia())
app.use(Quasar, { plugins: { Dialog, Loading, Notify }, config: { dark: 'auto', notify: { position: 'top' } } })

errorReporterBoot()
staleScreenBoot(router)
httpBoot(router)
tabsBoot(router)
activityBoot()
iconFontBoot()
iconStylesheetBoot()
clearSignsBoot()
halfDatesBoot()
composedWordsBoot()
maskedTextsBoot()
padPinchesBoot()

app.use(router)

/**
 * How many milliseconds the client waits for the opening's first figures, since nothing else can be drawn while the
 * client is.
 */
const PATIENCE = 300

/**
 * Draws the client once there is a screen to show, or news of a silent service. Until then the page keeps what the
 * opening has drawn.
 */
async function mount(): Promise<void> {
  const isReady = router.isReady().catch(() => until(isFirstScreenMissing).toBe(true))
  await Promise.race([isReady, until(isServiceSilent).toBe(true)])
  await Promise.race([window.openingShown, promiseTimeout(PATIENCE)])
  document.getElementById('opening')?.remove()
  app.mount('#app')
  // Nothing on the first screen needs the live connection.
  afterPaint(() => realtimeBoot(router))
}
void mount()
