import { writeSerials, selectSerials } from '@/components/pickers/pages'
import { useChoice } from '@/common/page/choice'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { onShow } from '@/shell/pages'
import type { OpenDocument } from '../document'
import type { Line } from '../line'

/** Out of which numbers those of a line are chosen: what was sold comes back to any warehouse. */
const offered = (line: Line, { kind, warehouseId }: OpenDocument) =>
  kind.tracking!.serials(line) === 'sold' ? { status: 3 as const, isSold: 1 as const } : { warehouseId }

/** Whether a line could name more pieces than it does. New numbers can always be written down. */
export async function hasMoreSerials(line: Line, doc: OpenDocument): Promise<boolean> {
  if (doc.kind.tracking!.serials(line) === 'entered') return true
  const { skuId, serials } = line
  const reply = await post($appUrl.URL_SerialNo_SeriList, { status: 1, skuId, ...offered(line, doc) })
  return reply.invStaus && reply.returnData.length > (serials?.length ?? 0)
}

/**
 * The serial numbers of a line, chosen or written down on a page of their own. A line has as many pieces as numbers,
 * unless its kind counts otherwise.
 */
export function useSerials(doc: OpenDocument) {
  const { tracking } = doc.kind
  let asked: Line | null = null
  /** There are as many pieces as numbers, but no more than can be taken: then the numbers are too many, and that is told. */
  const countOf = (serials: string[], { most = Infinity }: Line) => Math.min(serials.length, most)

  function take(serials: string[]) {
    if (!asked) return
    // Whoever ticks none has yet to choose: the goods are still handed over, and must not count as none.
    if (!serials.length && !tracking!.pieces) return void (asked.serials = null)
    asked.serials = serials
    if (!tracking!.pieces) asked.count = countOf(serials, asked)
  }
  useChoice(selectSerials, take)
  useChoice(writeSerials, take)
  onShow(() => {
    // Whoever only looked at the numbers chosen before gets the count right, too.
    if (asked?.serials && !tracking!.pieces && tracking!.serials(asked) !== 'entered')
      asked.count = countOf(asked.serials, asked)
    asked = null
  })

  return (line: Line) => {
    asked = line
    const { skuId, serials, productName, specification, relativePath, productCode } = line
    const numbers = serials ?? undefined
    if (tracking!.serials(line) === 'entered') {
      const goods = { productName, specification, relativePath, productCode }
      return void writeSerials.open({ data: { ...goods, serialNoArray: numbers } })
    }
    void selectSerials.open({ data: { skuId, ...offered(line, doc), serialIdArray: numbers } })
  }
}
