import { onScopeDispose, watch } from 'vue'
import { networkType } from '@/shell/network'

/** Each asks once more, where no answer came. */
const open = new Set<() => Promise<boolean>>()

/**
 * Asks for what a form begins with, such as its customer or its warehouse. `find` tells whether there was an answer. While
 * the network is away there is none: then it asks again as soon as it is back, and before goods are picked.
 */
export function useBeginning(find: () => Promise<boolean>): void {
  let answered = find()
  const ask = () => (answered = answered.then(isAnswered => isAnswered || find()))
  open.add(ask)
  onScopeDispose(() => open.delete(ask))
  watch(networkType, type => type !== 'none' && ask())
}

/**
 * Done once the forms have what they begin with, or nobody answers: who is quick is not asked to choose what comes by
 * itself. A slow network keeps him no longer than 3 seconds.
 */
export async function haveBegun(): Promise<void> {
  if (!open.size) return
  const latest = new Promise(resolve => setTimeout(resolve, 3000))
  await Promise.race([Promise.all([...open].map(ask => ask())), latest])
}
