import { watch } from 'vue'
import { edition } from '@/common/request/request'
import { fire, shownPage } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { $login } from './login'
import { refreshSettings } from './settings'

/** What menus are drawn from. */
const rights = () =>
  ['isAdmin', 'permission', 'productType'].map(key => JSON.stringify(storage.get(key))).join()

let fetched: Promise<unknown> = Promise.resolve()
/** Done as soon as the phone knows what the last reply told of: a warehouse may just have been granted. */
export const upToDate = () => fetched

/**
 * What the owner changes on his phone holds on all others with their next reply: roles, warehouses, stores and settings
 * are fetched anew, and the tab that is shown draws its menus again. After a reload rights may have changed, too. Whoever
 * takes the phone up again sees the figures of now: what was sold today is not what was sold yesterday.
 */
export function stayUpToDate(): void {
  watch(edition, (_, known) => (fetched = fetch(known)), { flush: 'sync' })
  document.addEventListener('visibilitychange', () => {
    const page = shownPage.value
    if (!document.hidden && page?.isTab) void fire(page, 'show')
  })
}

async function fetch(known: number | undefined): Promise<void> {
  const before = rights()
  await Promise.all([$login.resume(), known !== undefined && refreshSettings()])
  const page = shownPage.value
  if (page?.isTab && rights() !== before) void fire(page, 'show')
}
