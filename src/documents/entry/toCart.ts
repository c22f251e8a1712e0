import { nextTick } from 'vue'
import { refuse } from '@/common/page/refuse'
import { getCurrentPages, navigateBack, navigateTo } from '@/shell/pages'
import type { OpenDocument } from '../document'

/** Shows the goods that were picked, and the line at fault. */
export async function toCart({ kind }: OpenDocument, fault: { lineId?: string; text?: string } = {}) {
  const { cart } = kind.routes
  if (`/${getCurrentPages().at(-2)?.route}` !== cart) return navigateTo(cart, fault)
  // They were chosen before the form, or stand on it.
  navigateBack()
  await nextTick()
  if (fault.text) refuse(fault.lineId, fault.text)
}
