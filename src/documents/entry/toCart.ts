import { refuse } from '@/common/page/refuse'
import { navigateBack, navigateTo } from '@/shell/pages'
import type { OpenDocument } from '../document'

/** Shows the goods that were picked, and the line at fault. */
export async function toCart({ kind }: OpenDocument, fault: { lineId?: string; text?: string } = {}) {
  const { routes } = kind
  if (!routes.form) return navigateTo(routes.cart, fault)
  // Its goods were chosen before the form, on the page right below.
  navigateBack()
  if (fault.text) refuse(fault.lineId, fault.text)
}
