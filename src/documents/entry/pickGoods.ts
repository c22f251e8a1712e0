import { haveBegun } from '@/common/page/beginning'
import { refuse } from '@/common/page/refuse'
import { navigateTo, shownPage } from '@/shell/pages'
import { hasWarehouses, missingWarehouse } from '../checks'
import type { OpenDocument } from '../document'

/**
 * The customer and the warehouse that a document begins with may still be on their way when somebody is quick, or were asked
 * for while the network was away.
 */
async function untilBegun(doc: OpenDocument): Promise<void> {
  if ((doc.kind.partner && !doc.partner) || missingWarehouse(doc)) await haveBegun()
}

/** Opens a page on which goods are picked. Prices and stock depend on the partner and the warehouses, so these come first. */
export async function pickGoods(doc: OpenDocument, route: string): Promise<void> {
  const page = shownPage.value
  await untilBegun(doc)
  // He went elsewhere meanwhile.
  if (shownPage.value !== page) return
  const { partner, mayPick } = doc.kind
  if (partner && !doc.partner) return void refuse(partner.kind.id, `请选择${partner.kind.label}`)
  if (!(await hasWarehouses(doc))) return
  if (!mayPick || (await mayPick(doc))) await navigateTo(route)
}
