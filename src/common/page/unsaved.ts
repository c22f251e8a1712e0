import { modal } from '@/shell/feedback'
import { onBackPress, onUnsaved } from '@/shell/pages'

/** Asks before the way back drops what was entered on the page. */
export function askBeforeLeaving(what: string, hasChanged: () => boolean): void {
  onUnsaved(hasChanged)
  onBackPress(async () => {
    if (!hasChanged()) return false
    const content = `${what}未保存，继续退出？`
    return !(await modal({ title: '提示', content, confirmText: '继续退出' }))
  })
}
