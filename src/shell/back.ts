import { watch } from 'vue'
import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { entryPage } from '@/app.config'
import { getCurrentPages, pressBack, shownPage } from './pages'

/** Turns on every way back that lies outside the pages: the browser's, the phone's back key and the swipe. */
export function watchBackKeys(): void {
  history.replaceState({ depth: 0 }, '')
  watch(() => [...getCurrentPages()], followPages, { flush: 'post' })
  window.addEventListener('popstate', () => {
    const byUser = !travelling
    travelling = false
    if (byUser && depth() < wantedDepth() && !closeTopmost()) void pressBack()
    followPages()
  })

  if (Capacitor.getPlatform() === 'android') void App.addListener('backButton', pressBackKey)
  if (Capacitor.getPlatform() === 'ios') watchSwipes()
}

/** From the first page, and always from the sign-in page, the phone's back key leaves the app as it is. */
async function pressBackKey(): Promise<void> {
  if (closeTopmost()) return
  const isSignIn = `/${shownPage.value?.route}` === entryPage
  if (isSignIn || !(await pressBack())) void App.minimizeApp()
}

/**
 * Whatever lies above the page goes first. All popups, menus and questions lie on an overlay whose tap closes them;
 * one that does not let itself be closed keeps the user where he is.
 */
function closeTopmost(): boolean {
  const [topmost] = [...document.querySelectorAll<HTMLElement>('.van-overlay')]
    .filter(overlay => overlay.getClientRects().length && !overlay.matches('.van-fade-leave-active'))
    .sort((a, b) => Number(b.style.zIndex) - Number(a.style.zIndex))
  if (!topmost) return false
  const cancel = topmost.nextElementSibling?.querySelector<HTMLElement>('.van-dialog__cancel')
  ;(cancel ?? topmost).click()
  return true
}

// ---- the browser's history: one entry for each open page, so that its back key closes the shown one

const depth = () => (history.state as { depth?: number } | null)?.depth ?? 0
/** The last entry that was made; entries are used again, as browsers skip those made without a tap. */
let lastEntry = 0
let travelling = false

/** The first page needs no entry of its own, unless it wants to hear of the back key. */
function wantedDepth(): number {
  const pages = getCurrentPages()
  return Math.max(pages.length - 1, 0) + (pages[0]?.hooks.backPress.length ? 1 : 0)
}

function followPages(): void {
  const wanted = wantedDepth()
  if (travelling || wanted === depth()) return
  if (wanted <= lastEntry) {
    travelling = true
    history.go(wanted - depth())
    return
  }
  for (let next = depth() + 1; next <= wanted; next++) history.pushState({ depth: next }, '')
  lastEntry = wanted
}

// ---- iOS has no back key: there the user swipes from the left edge

function watchSwipes(): void {
  let start: Touch | undefined
  document.addEventListener('touchstart', ({ touches }) => {
    start = touches.length === 1 && touches[0]!.clientX < 24 ? touches[0] : undefined
  })
  document.addEventListener('touchend', ({ changedTouches }) => {
    if (!start) return
    const across = changedTouches[0]!.clientX - start.clientX
    const down = Math.abs(changedTouches[0]!.clientY - start.clientY)
    if (across > 80 && across > 2 * down && !closeTopmost()) void pressBack()
  })
}
