import { watch } from 'vue'
import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { leaveQuestion } from './feedback'
import { withoutMotion } from './motion'
import { getCurrentPages, holdsUnsaved, isWayOut, pressBack } from './pages'

/** Turns on the ways back that lie outside the pages: the browser's and the phone's back key. */
export function watchBackKeys(): void {
  window.addEventListener('popstate', ({ hasUAVisualTransition }) => {
    const byUser = !travelling
    travelling = false
    if (byUser && depth() < getCurrentPages().length && !closeTopmost()) {
      if (isWayOut()) return history.back()
      void (hasUAVisualTransition ? withoutMotion(pressBack) : pressBack())
    }
    followPages()
  })
  window.addEventListener('beforeunload', event => {
    // Chromium asks after `preventDefault` only from 119 on.
    if (getCurrentPages().some(holdsUnsaved)) event.returnValue = 'unsaved'
  })
  // After a reload the entries of the pages that were open are still there.
  lastEntry = depth()
  if (!lastEntry) history.replaceState({ depth: 0 }, '')
  watch(() => getCurrentPages().length, followPages, { flush: 'post' })

  if (Capacitor.getPlatform() === 'android') void App.addListener('backButton', pressBackKey)
}

/** From the first page the phone's back key leaves the app as it is. */
async function pressBackKey(): Promise<void> {
  if (!closeTopmost() && !(await pressBack())) void App.minimizeApp()
}

/** All popups, menus and questions lie on an overlay. */
export const topmost = () =>
  [...document.querySelectorAll<HTMLElement>('.van-overlay')]
    .filter(overlay => overlay.getClientRects().length && !overlay.matches('.van-fade-leave-active'))
    .sort((a, b) => Number(b.style.zIndex) - Number(a.style.zIndex))[0]

/**
 * Whatever lies above the page goes first, by a tap on its overlay; one that does not let itself be closed keeps the
 * user where he is.
 */
export function closeTopmost(): boolean {
  const overlay = topmost()
  if (!overlay) return false
  // A notice has one button.
  const button = overlay.nextElementSibling?.querySelector<HTMLElement>(
    '.van-dialog__cancel, .van-dialog__confirm',
  )
  if (button) leaveQuestion(button)
  else overlay.click()
  return true
}

// ---- the browser's history: below one entry for each open page lies another, so that its back key is always heard

const depth = () => (history.state as { depth?: number } | null)?.depth ?? 0
/** The last entry that was made; entries are used again, as browsers skip those made without a tap. */
let lastEntry = 0
let travelling = false

function travel(to: number): void {
  travelling = true
  history.go(to - depth())
}

function followPages(): void {
  const wanted = getCurrentPages().length
  if (travelling || wanted === depth()) return
  if (wanted <= lastEntry) return travel(wanted)
  for (let next = depth() + 1; next <= wanted; next++) history.pushState({ depth: next }, '')
  lastEntry = wanted
}
