import { ref } from 'vue'
import { shownPage, thisPage } from '@/shell/pages'

/**
 * The ways on from a page that may first have to wait for an answer, which its buttons show by `waits`. Whoever went
 * elsewhere meanwhile stays there.
 */
export function useWayOn() {
  const page = thisPage()
  const waits = ref(false)

  async function goOn(isReady: () => boolean | Promise<boolean>, leave: () => unknown): Promise<void> {
    waits.value = true
    if ((await isReady()) && shownPage.value === page) await leave()
    waits.value = false
  }
  return { waits, goOn }
}
