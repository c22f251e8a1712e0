import { haveBegun } from '@/common/page/beginning'
import { navigateTo, shownPage } from '@/shell/pages'
import { askFor, hasWarehouses } from '../checks'
import type { OpenDocument } from '../document'

/** Prices and stock depend on the partner and the warehouses, so these come first. */
export async function mayPickGoods(doc: OpenDocument): Promise<boolean> {
  const { partner, mayPick } = doc.kind
  // The one that it begins with may still be on his way, or was asked for while the network was away.
  if (partner && !doc.partner) await haveBegun()
  if (partner && !doc.partner) return askFor(partner.kind.label, partner.kind.id, doc)
  return (await hasWarehouses(doc)) && (!mayPick || mayPick(doc))
}

/** Opens a page on which goods are picked, unless its user went elsewhere meanwhile. */
export async function pickGoods(doc: OpenDocument, route: string): Promise<void> {
  const page = shownPage.value
  if ((await mayPickGoods(doc)) && shownPage.value === page) await navigateTo(route)
}
