import { refuse } from '@/common/page/refuse'
import { navigateTo } from '@/shell/pages'
import { hasWarehouses } from '../checks'
import type { OpenDocument } from '../document'

/** Opens a page on which goods are picked. Prices and stock depend on the partner and the warehouses, so these come first. */
export async function pickGoods(doc: OpenDocument, route: string): Promise<void> {
  const { partner, mayPick } = doc.kind
  if (partner && !doc.partner) return void refuse(partner.kind.id, `请选择${partner.kind.label}`)
  if (!(await hasWarehouses(doc))) return
  if (!mayPick || (await mayPick(doc))) await navigateTo(route)
}
