import type { ReplyEnvelope } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { shownPage } from '@/shell/pages'

/**
 * Says why a form is refused, and shows the field at fault: it comes into sight, marked, with the cursor in it, until
 * it is changed. A field goes by its `name`, any other row (a picker's, a line of a cart) by `data-name`:
 *
 *   <van-field v-model="goods.productName" name="productName" label="名称" />
 *   <kvo-picker v-model="goods.unitId" data-name="unitId" … />
 *
 *   if (!goods.productName) return refuse('productName', '请输入商品名称')
 *   if (!reply.invStaus) return refuse(reply.invField, reply.invMessage || '保存失败！')
 *
 * Called as in the body of the request, a field is found when the service refuses it, too. The answer is always false:
 * nothing was saved.
 */
export function refuse(name: string | undefined, text: string): false {
  toast(text, 3000)
  const page = document.getElementById(`page-${shownPage.value?.id}`)
  const named = [...(page?.querySelectorAll<HTMLElement>('[name], [data-name]') ?? [])].findLast(
    field => (field.dataset.name ?? field.getAttribute('name')) === name,
  )
  const row = named?.closest<HTMLElement>('.van-cell, .line, .row, label')
  if (!row) return false
  row.classList.add('is-refused')
  row.scrollIntoView?.({ block: 'center', behavior: 'smooth' })
  named!.focus({ preventScroll: true })

  // What is typed tells so itself; what is chosen elsewhere shows in the row.
  const changes = new MutationObserver(forgive)
  function forgive() {
    row!.classList.remove('is-refused')
    row!.removeEventListener('input', forgive)
    changes.disconnect()
  }
  row.addEventListener('input', forgive)
  changes.observe(row, { subtree: true, childList: true, characterData: true })
  return false
}

/** Why something was not done. Where no answer came, it may be done all the same. */
export const whyNot = (
  what: string,
  { isUnanswered, invMessage = '' }: Extract<ReplyEnvelope, { invStaus: false }>,
) => (isUnanswered ? invMessage : `${what}失败！${invMessage}`)
