import '@quasar/extras/material-icons/material-icons.css'
import 'quasar/dist/quasar.css'
import './app/theme.css'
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
import { staleScreenBoot } from './app/boot/stalePart'
import { tabsBoot } from './app/boot/tabsBoot'
import { rowClicksBoot } from './app/boot/rowClicks'
import { askForFirstScreen, createAppRouter } from './app/router/router'

passiveListenersBoot()
rowClicksBoot()

const router = createAppRouter()
askForFirstScreen(router)

const app = createApp(App)
app.use(createPinia())
app.use(Quasar, { plugins: { Dialog, Loading, Notify }, config: { dark: 'auto', notify: { position: 'top' } } })

errorReporterBoot()
staleScreenBoot(router)
httpBoot(router)
tabsBoot(router)
realtimeBoot()
activityBoot()
iconFontBoot()
iconStylesheetBoot()
clearSignsBoot()

app.use(router)
app.mount('#app')
