import { onShow, navigateTo } from '@/shell/pages'
import type { OpenDocument } from '../document'
import type { Line } from '../line'

/** What the pages for serial numbers hand back. */
interface Returned {
  /** Numbers chosen from stock. */
  serialIdArray: string[] | null
  /** Numbers written down. */
  serialNoArray: string[] | null
}

/**
 * The serial numbers of a line, chosen or written down on a page of their own. A line has as many pieces as numbers,
 * unless its kind counts otherwise.
 */
export function useSerials(doc: OpenDocument, state: Returned) {
  const { tracking } = doc.kind
  let asked: Line | null = null

  onShow(() => {
    const line = asked
    asked = null
    const numbers = state.serialIdArray ?? state.serialNoArray
    Object.assign(state, { serialIdArray: null, serialNoArray: null })
    if (!line) return
    // Whoever only looked at the numbers chosen before gets the count right, too.
    if (numbers) line.serials = numbers
    if (tracking!.pieces || !line.serials) return
    if (numbers || tracking!.serials(line) !== 'entered') line.count = line.serials.length
  })

  return (line: Line) => {
    asked = line
    const { skuId, serials, productName, specification, relativePath, productCode } = line
    const source = tracking!.serials(line)
    if (source === 'entered') {
      const goods = { productName, specification, relativePath, productCode }
      return void navigateTo('/pages/other/sn/SetSn', {
        data: { ...goods, serialNoArray: serials ?? undefined },
      })
    }
    // What was sold comes back to any warehouse.
    const offered = source === 'sold' ? { status: 3 } : { warehouseId: doc.warehouseId }
    void navigateTo('/pages/other/sn/SelectSn', {
      data: { skuId, ...offered, serialIdArray: serials ?? undefined },
    })
  }
}
