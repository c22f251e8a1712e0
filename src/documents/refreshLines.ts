import { notice } from '@/common/page/notice'
import { $appUrl } from '@/common/request/appUrl'
import { getProductSkuLocation } from '@/common/request/publicRequest'
import { post } from '@/common/request/request'
import { goodsTitle } from '@/common/trade/specifications'
import { decimal, type Numeric } from '@/common/values/numbers'
import { hideLoading, showLoading, toast } from '@/shell/feedback'
import type { OpenDocument } from './document'
import { lineOfSku, shareStock } from './goods/goods'
import type { GoodsUnit, SkuRow } from './goods/rows'
import type { Line } from './line'
import { placeLine } from './locations'

/** What a line has from its goods, whatever was agreed on. */
const ofGoods = [
  ...(['unitId', 'unitName', 'ratio', 'isDecimal', 'relativePath', 'skuCode', 'barCode'] as const),
  ...(['isExpiry', 'validDayNum', 'isSerial', 'avalidCount', 'countedAt', 'mayHaveLeft'] as const),
  ...(['salePrice', 'pfPrice', 'lowerPrice', 'buyPrice'] as const),
]

/**
 * The unit of a line as its goods have it today. Where it holds another number by now, 2 boxes of 12 go on as 24 bottles
 * at a twelfth of the price; but what was ordered stays, and is delivered, by the box that was agreed on.
 */
function unitToday(
  line: Line,
  { sysProductUnitList: units }: SkuRow,
  { opened }: OpenDocument,
): GoodsUnit | undefined {
  const { ratio, most } = line
  const unit = units.length > 1 ? units.find(({ unitName }) => unitName === line.unitName) : units[0]
  if (!unit || unit.ratio === ratio) return unit
  if (opened || most !== undefined) return { ...unit, ratio }
  const inPieces = (count: Numeric) => decimal(count).times(ratio).round(4).toNumber()
  line.count = inPieces(line.count)
  if (line.batch?.avalidCount) line.batch.avalidCount = inPieces(line.batch.avalidCount)
  if (line.decided && !('name' in line.decided)) {
    line.decided = { agreed: decimal(line.price).div(ratio).round(4).toNumber() }
    line.discount = null
  }
  return units.find(({ isMain }) => isMain)
}

/**
 * Brings a line up to date with its goods: stock in the document's warehouse, list prices, and the unit. False: they are
 * no longer offered, or not in that unit.
 */
function refreshLine(line: Line, sku: SkuRow | undefined, doc: OpenDocument): boolean {
  const unit = sku && unitToday(line, sku, doc)
  if (!unit) return false
  const fresh = lineOfSku(sku, unit, doc)
  Object.assign(line, Object.fromEntries(ofGoods.map(name => [name, fresh[name]])))
  return true
}

/** What the shop no longer offers is not sold again by copying an old bill; the user is told what is missing. */
function leaveOut(gone: Line[], doc: OpenDocument): void {
  doc.lines = doc.lines.filter(line => !gone.includes(line))
  void notice({
    title: '部分商品未复制',
    content: `已停售、删除或更换单位：\n${gone.map(goodsTitle).join('\n')}`,
  })
}

/** A copied sale has what the shop still sells; what was bought, ordered or chosen before comes all the same. */
const offered = ({ sends, kind }: OpenDocument) =>
  sends.copiedId && kind.onSale === 'skus' ? { upStatus: 1 } : {}

/**
 * The lines of a copy follow its warehouse; batches and serial numbers lie in the one where they were chosen. False:
 * the user was told why they are not what he expects.
 */
export async function refreshLines(doc: OpenDocument, formerWarehouse: string): Promise<boolean> {
  const { lines, warehouseId } = doc
  const { tracking } = doc.kind
  const skuIds = [...new Set(lines.map(({ skuId }) => skuId))]
  if (!skuIds.length) return true
  showLoading('加载商品中...')
  const reply = await post($appUrl.URL_Product_PageQuerySKU, {
    page: 1,
    pageSize: skuIds.length,
    stockQueryWarehouseId: warehouseId,
    querySkuIdStrs: skuIds.join(),
    ...offered(doc),
    isDel: 0,
  })
  const places = reply.invStaus ? await getProductSkuLocation(lines, warehouseId) : []
  hideLoading()
  if (warehouseId !== doc.warehouseId) return true
  if (!reply.invStaus) {
    toast('获取商品列表失败！')
    return false
  }
  const gone: Line[] = []
  for (const line of lines) {
    const sku = reply.returnData.list.find(({ skuId }) => skuId === line.skuId)
    if (!refreshLine(line, sku, doc)) gone.push(line)
    placeLine(line, places)
    if (formerWarehouse === warehouseId) continue
    // What was chosen out of the former one's stock is not here.
    if (tracking?.batch === 'chosen') line.batch = null
    if (tracking?.serials(line) === 'stocked') line.serials = null
  }
  if (doc.kind.guardsStock)
    for (const { skuId, avalidCount } of reply.returnData.list) {
      const own = doc.lines.filter(line => line.skuId === skuId)
      if (own.length > 1) shareStock(own, avalidCount)
    }
  if (!doc.sends.copiedId || !gone.length) return true
  leaveOut(gone, doc)
  return false
}
