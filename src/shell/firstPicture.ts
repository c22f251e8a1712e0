import { watch } from 'vue'
import { shownPage } from './pages'

let picture: Promise<unknown> | undefined

/** Settles once the page that has just opened is on the screen; nothing to wait for at any other time. */
export const firstPicture = () => picture

export function drawPagesFirst(): void {
  const follow = () => {
    const mine = (picture = new Promise(resolve => {
      requestAnimationFrame(() => requestAnimationFrame(resolve))
      setTimeout(resolve, 500) // nothing is drawn while the app lies in the background
    }))
    void mine.then(() => picture === mine && (picture = undefined))
  }
  watch(shownPage, follow, { flush: 'sync' })
}
