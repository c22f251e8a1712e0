import { modal } from '@/shell/feedback'
import { fieldWithCursor } from '@/shell/fields'
import { onBackPress, onUnsaved } from '@/shell/pages'

/** Where a try to save it got no answer, nobody knows whether it is. */
export function leavesUnsaved(what: string, mayBeThere?: boolean): Promise<boolean> {
  const content = mayBeThere ? `${what}可能已保存，请到列表核对。继续退出？` : `${what}未保存，继续退出？`
  return modal({ title: '提示', content, confirmText: '继续退出' })
}

/** Asks before the way back drops what was entered on the page. */
export function askBeforeLeaving(
  what: string,
  hasChanged: () => boolean,
  form?: { mayBeThere: boolean },
): void {
  onUnsaved(hasChanged)
  onBackPress(async () => {
    // A count tells of a 0 once nobody types it any more.
    fieldWithCursor()?.blur()
    return hasChanged() && !(await leavesUnsaved(what, form?.mayBeThere))
  })
}
