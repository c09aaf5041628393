import './app/kit.css'
import { promiseTimeout, until } from '@vueuse/core'
import { createPinia } from 'pinia'
import { Dialog, Loading, Notify, Quasar } from 'quasar'
import { createApp } from 'vue'
import App from './app/App.vue'
import { activityBoot } from './app/boot/activityBoot'
import { errorReporterBoot } from './app/boot/errorReporter'
import { httpBoot } from './app/boot/httpBoot'
import { iconFontBoot } from './app/boot/iconFont'
import { clearSignsBoot, iconStylesheetBoot, passiveListenersBoot } from './app/boot/pageBoot'
import { realtimeBoot } from './app/boot/realtimeBoot'
import { isFirstScreenMissing, staleScreenBoot } from '@/app/boot/staleChunk'
import { tabsBoot } from './app/boot/tabsBoot'
import { doubleClicksBoot } from './app/boot/doubleClicks'
import { askForFirstScreen, createAppRouter } from './app/router/router'
import { afterPaint } from './shared/page/afterPaint'
import { isServiceSilent } from './stores/sessionCheck'

passiveListenersBoot()
doubleClicksBoot()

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

app.use(router)

/** So many milliseconds it waits for the first figures: while it is drawn nothing else can be. */
const PATIENCE = 300

/** What the page shows until then stays as long as there is nothing better to show in its place. */
async function mount(): Promise<void> {
  const isReady = router.isReady().catch(() => until(isFirstScreenMissing).toBe(true))
  await Promise.race([isReady, until(isServiceSilent).toBe(true)])
  await Promise.race([window.openingShown, promiseTimeout(PATIENCE)])
  document.getElementById('opening')?.remove()
  app.mount('#app')
  // Nothing on the first screen needs the live connection.
  afterPaint(realtimeBoot)
}
void mount()
