import { createApp } from 'vue'
import '@vant/touch-emulator' // on a computer the mouse swipes and pulls as a finger does
import 'vant/lib/index.css'
import '@/styles/app.css'
import { entryPage, homeTab } from '@/app.config'
import { fetchPages } from '@/shell/allPages'
import { watchBackKeys } from '@/shell/back'
import { dropTapsThrough } from '@/shell/doubleTaps'
import { stayUpToDate } from '@/common/session/upToDate'
import { drawPagesFirst } from '@/shell/firstPicture'
import { startMonitoringNetWork } from '@/shell/network'
import { getCurrentPages, navigateBack, navigateTo, reLaunch } from '@/shell/pages'
import { hearHandScanners } from '@/shell/scanner/handScanner'
import { restoreStorage, storage } from '@/shell/storage'
import { watchSwipes } from '@/shell/swipeBack'
import { answerTouches } from '@/shell/touch'
import { answerTyping } from '@/shell/typing'
import App from './App.vue'

await restoreStorage()
drawPagesFirst()
watchBackKeys()
watchSwipes()
dropTapsThrough()
answerTouches()
answerTyping()
hearHandScanners()
startMonitoringNetWork()
const isSignedIn = !!storage.get('token')
// All pages but the sign-in page wait for this file to end, so it waits for none of them.
void reLaunch(isSignedIn ? homeTab : entryPage)
createApp(App).mount('#app')
stayUpToDate()
requestAnimationFrame(() => setTimeout(fetchPages)) // after the first picture

// In development any page can be opened from the console: navigateTo('/pages/other/SelectCustom')
if (import.meta.env.DEV) Object.assign(window, { navigateTo, navigateBack, reLaunch, getCurrentPages })
