import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { decimal } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import type { OpenDocument } from '../document'
import { lineOfSku, lineOfUnit, type SkuRow } from '../goods/goods'
import { isOrdinary, type Line } from '../line'

/** Another piece of goods that the document has already, told by the code of its SKU or unit. */
const lineOfCode = ({ lines }: OpenDocument, code: string) =>
  lines.find(line => isOrdinary(line) && (line.skuCode === code || line.barCode === code))

function countUp(line: Line, by = 1): Line {
  line.count = decimal(line.count).plus(by).toNumber()
  return line
}

/**
 * Puts one more piece of the scanned goods into the document and answers with its line; or with the goods, where the
 * code leaves open which of their SKUs is meant; or with the reason why nothing was counted.
 */
export async function takeCode(
  code: string,
  doc: OpenDocument,
): Promise<{ line?: Line; goods?: SkuRow; refusal?: string }> {
  const known = lineOfCode(doc, code)
  if (known) return { line: countUp(known) }

  const reply = await post($appUrl.URL_Product_SmartMatchSku, {
    stockQueryWarehouseId: doc.warehouseId,
    maxQuerySize: 1,
    searchKey: code,
    offSale: doc.kind.onSale === 'skus' ? 0 : 1,
  })
  if (!reply.invStaus) return { refusal: reply.invMessage || '查询商品失败！' }
  const [goods] = reply.returnData
  if (!goods) return { refusal: '没有此商品' }
  if (goods.skuSwitch === 1 && !goods.skuCode) return { goods }

  const units = goods.sysProductUnitList
  const unit = units.length > 1 ? units.find(({ barCode }) => barCode === code) : units[0]
  if (!unit) return { refusal: `${goods.productName}有多个单位，请扫单位条码` }
  // The same goods may have come in while the answer was on its way.
  const line = lineOfUnit(doc, goods.skuId, unit)
  if (line) return { line: countUp(line, unit.ratio / line.ratio) }
  doc.lines.push(lineOfSku(goods, unit, doc))
  toast('添加商品成功')
  return { line: doc.lines.at(-1) }
}
