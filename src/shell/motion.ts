import { computed, nextTick, shallowRef, watch } from 'vue'
import { getCurrentPages, keptPages, pageBelow, shownPage, type Page } from './pages'

/**
 * Two pages that change places before the user's eyes, the upper one over the lower one. The stack has changed already:
 * whatever happens meanwhile, the shown page is what stays.
 */
interface Passage {
  readonly upper: Page
  readonly lower: Page
}
export const passage = shallowRef<Passage>()

/** A page that was closed is drawn until it is out of sight. */
export const drawnPages = computed(() => {
  const { upper, lower } = passage.value ?? {}
  const closed = [lower, upper].filter(page => page && !keptPages.value.includes(page)) as Page[]
  return [...keptPages.value, ...closed]
})

const timing = { duration: 280, easing: 'cubic-bezier(.32,.72,0,1)', fill: 'both' } as const
export const isMotionWanted = () => !matchMedia('(prefers-reduced-motion: reduce)').matches

/** Where both pages are while the upper one covers this share of the lower one, which gives way by a quarter. */
const places = (covered: number): Keyframe[] => [
  { transform: `translateX(${(1 - covered) * 100}%)` },
  { transform: `translateX(${covered * -25}%)` },
]
const growth: Keyframe[][] = [
  [{ transform: 'scale(.92)', opacity: 0 }, {}],
  [{ transform: 'none', opacity: 1 }, {}],
]

let running: Animation[] = []
const stop = () => running.forEach(animation => animation.cancel())
const hostOf = ({ id }: Page) => document.getElementById(`page-${id}`)!

/** Draws two pages at the first places, on their way to the last ones. */
async function animate(pages: Passage, frames: Keyframe[][], options: KeyframeAnimationOptions = timing) {
  passage.value = pages
  await nextTick()
  if (passage.value !== pages) return false
  stop()
  running = [pages.upper, pages.lower].map((page, i) =>
    hostOf(page).animate(
      frames.map(places => places[i]!),
      options,
    ),
  )
  return true
}

async function move(pages: Passage, frames: Keyframe[][]): Promise<void> {
  if (!(await animate(pages, frames))) return
  await Promise.allSettled(running.map(({ finished }) => finished))
  if (passage.value === pages) await comeToRest()
}

/** Only the shown page is left. */
async function comeToRest(): Promise<void> {
  passage.value = undefined
  await nextTick()
  if (!passage.value) stop()
}

function coveredNow({ upper }: Passage): number {
  const host = hostOf(upper)
  return 1 - new DOMMatrix(getComputedStyle(host).transform).e / host.offsetWidth
}

/** What the browser has moved itself, by its own gesture, does not move again. */
let isMovedAlready = false
export async function withoutMotion(change: () => unknown): Promise<void> {
  isMovedAlready = true
  await change()
  await nextTick()
  isMovedAlready = false
}

/** A page that opens slides in over the last one, and out again; one that stands alone grows. Tabs do not move. */
export function moveWithPages(): void {
  watch(shownPage, (now, before) => {
    if (!now || !before || (now.isTab && before.isTab) || isMovedAlready || !isMotionWanted())
      return void comeToRest()
    // Another tab than the one that lies below may be new; the others are still there then.
    const isBack = now.id < before.id || (now.isTab && keptPages.value.length > 1)
    const pages = isBack ? { upper: before, lower: now } : { upper: now, lower: before }
    if (!isBack && getCurrentPages().length === 1) return void move(pages, growth)
    // Turned round half-way, or let go by the finger, they go on from where they are.
    const last = passage.value
    const isUnderWay = last?.upper === pages.upper && last.lower === pages.lower
    const covered = isUnderWay ? coveredNow(last) : Number(isBack)
    void move(pages, [places(covered), places(Number(!isBack))])
  })
}

// ---- with the finger

/** Lets the shown page follow the finger, by the share of its width that it was drawn aside. */
export function drawAside() {
  const upper = shownPage.value!
  const pages = { upper, lower: pageBelow(upper)! }
  let share = 0
  const follow = () => running.forEach(animation => (animation.currentTime = share))
  void animate(pages, [places(1), places(0)], { duration: 1, fill: 'both' }).then(isDrawn => {
    if (!isDrawn) return
    running.forEach(animation => animation.pause())
    follow()
  })
  return {
    to(next: number) {
      share = Math.max(next, 0)
      if (passage.value === pages) follow()
    },
    /** It was not left after all. */
    letGo() {
      if (passage.value === pages) void move(pages, [places(1 - share), places(1)])
    },
  }
}
