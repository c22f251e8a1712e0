import { createApp } from 'vue'
import '@vant/touch-emulator' // on a computer the mouse swipes and pulls as a finger does
import 'vant/lib/index.css'
import '@/styles/app.css'
import { entryPage } from '@/app.config'
import { watchBackKeys } from '@/shell/back'
import { dropTapsThrough } from '@/shell/doubleTaps'
import { startMonitoringNetWork } from '@/shell/network'
import { getCurrentPages, navigateBack, navigateTo, prefetchPages, reLaunch } from '@/shell/pages'
import { restoreStorage } from '@/shell/storage'
import { answerTouches } from '@/shell/touch'
import App from './App.vue'

await restoreStorage()
watchBackKeys()
dropTapsThrough()
answerTouches()
startMonitoringNetWork()
await reLaunch(entryPage)
createApp(App).mount('#app')
requestAnimationFrame(() => setTimeout(prefetchPages)) // after the first picture

// In development any page can be opened from the console: navigateTo('/pages/other/SelectCustom')
if (import.meta.env.DEV) Object.assign(window, { navigateTo, navigateBack, reLaunch, getCurrentPages })
