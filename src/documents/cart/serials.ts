import { writeSerials, selectSerials } from '@/components/pickers/pages'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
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
 * Lets the user choose the serial numbers of a line, or write them down. It has as many pieces as numbers, unless its
 * kind counts otherwise.
 */
export async function editSerials(line: Line, doc: OpenDocument): Promise<void> {
  const { skuId, serials, count, productName, specification, relativePath } = line
  const { productCode, skuCode, barCode } = line
  const tracking = doc.kind.tracking!
  const before = serials ?? undefined

  function take(numbers: string[]) {
    line.serials = numbers
    // More than can be taken are too many numbers, and that is told.
    if (!tracking.pieces) line.count = Math.min(numbers.length, line.most ?? Infinity)
  }
  let numbers: string[]
  if (tracking.serials(line) === 'entered') {
    const goods = { productName, specification, relativePath, productCode }
    numbers = await writeSerials.open({ data: { ...goods, serialNoArray: before } })
  } else {
    // Whoever only looks at the numbers chosen before gets the count right, too.
    if (serials) take(serials)
    const wanted = { skuId, serialIdArray: before, codes: [productCode, skuCode, barCode] }
    numbers = await selectSerials.open({ data: { ...wanted, ...offered(line, doc) } })
  }
  // Whoever ticks none has yet to choose: the goods are still handed over, and must not count as none.
  if (numbers.length || tracking.pieces) take(numbers)
  else Object.assign(line, { serials: null, count })
}
