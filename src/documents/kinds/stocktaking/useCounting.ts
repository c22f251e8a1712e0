import { watch } from 'vue'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { now } from '@/common/values/dates'
import { decimal } from '@/common/values/numbers'
import type { OpenDocument } from '@/documents/document'
import type { Line } from '@/documents/line'
import { difference } from './difference'

/** Keeps the lines of a stocktaking right while goods are counted on the pages above it. */
export function useCounting(doc: OpenDocument): void {
  watch(
    () => doc.lines.filter(line => !line.sends),
    lines => lines.length && void readBooks(doc, lines),
  )
  keepSerials(doc)
}

/**
 * Goods are set against the books of the moment when they are counted: the list on which they were found may have been
 * open for an hour, and the shop goes on selling. Without an answer its figure stands.
 */
async function readBooks({ warehouseId }: OpenDocument, lines: Line[]): Promise<void> {
  const countTime = now()
  for (const line of lines) line.sends = { countTime }
  const reply = await post($appUrl.URL_Product_PageQuerySKU, {
    page: 1,
    pageSize: lines.length,
    stockQueryWarehouseId: warehouseId,
    querySkuIdStrs: lines.map(({ skuId }) => skuId).join(),
  })
  if (!reply.invStaus) return
  for (const line of lines) {
    const sku = reply.returnData.list.find(({ skuId }) => skuId === line.skuId)
    if (sku) line.avalidCount = decimal(sku.realCount).div(line.ratio).toNumber()
  }
}

/**
 * Missing numbers are no found ones: a line that turns from a loss to a gain begins without any. What was chosen comes
 * back with the loss, since a count passes through others while it is typed.
 */
function keepSerials(doc: OpenDocument): void {
  const known = new WeakMap<Line, { way: number; serials: Map<number, Line['serials']> }>()
  watch(
    () => doc.lines.map(line => ({ line, way: Math.sign(difference(line)) })),
    lines => {
      for (const { line, way } of lines) {
        const before = known.get(line)
        if (!before) known.set(line, { way, serials: new Map() })
        else if (before.way !== way) {
          before.serials.set(before.way, line.serials)
          line.serials = before.serials.get(way) ?? null
          before.way = way
        }
      }
    },
    { immediate: true },
  )
}
