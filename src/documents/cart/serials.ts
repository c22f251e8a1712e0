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
 * The serial numbers of a line, chosen or written down on a page of their own. A line has as many pieces as numbers.
 */
export function useSerials(doc: OpenDocument, state: Returned) {
  const isChosen = doc.kind.way === 'out'
  let asked: Line | null = null

  onShow(() => {
    const line = asked
    asked = null
    const numbers = state.serialIdArray ?? state.serialNoArray
    Object.assign(state, { serialIdArray: null, serialNoArray: null })
    if (!line) return
    // Whoever only looked at the numbers chosen before gets the count right, too.
    if (numbers) line.serials = numbers
    if (line.serials && (numbers || isChosen)) line.count = line.serials.length
  })

  return (line: Line) => {
    asked = line
    const { skuId, serials, productName, specification, relativePath, productCode } = line
    void (isChosen
      ? navigateTo('/pages/other/sn/SelectSn', {
          data: { skuId, warehouseId: doc.warehouseId, serialIdArray: serials ?? undefined },
        })
      : navigateTo('/pages/other/sn/SetSn', {
          data: {
            productName,
            specification,
            relativePath,
            productCode,
            serialNoArray: serials ?? undefined,
          },
        }))
  }
}
