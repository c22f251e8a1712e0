import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { decimal } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import type { OpenDocument } from '../document'
import { lineOfSku, type SkuRow } from '../goods/goods'
import { ordinaryLine, type Line } from '../line'
import type { ScanTraits } from './traits'

/** Another piece of goods that the document has already, told by the code of its SKU or unit. */
const lineOfCode = ({ lines }: OpenDocument, code: string) =>
  lines.find(line => !line.giftFlag && (line.skuCode === code || line.barCode === code))

function countUp(line: Line): Line {
  line.count = decimal(line.count).plus(1).toNumber()
  return line
}

/**
 * Puts one more piece of the scanned goods into the document and answers with its line; or with the goods, where the
 * code leaves open which of their SKUs is meant. With neither, the user was told why.
 */
export async function takeCode(
  code: string,
  doc: OpenDocument,
  { skuCodes }: ScanTraits,
): Promise<{ line?: Line; goods?: SkuRow }> {
  const known = lineOfCode(doc, code)
  if (known) return { line: countUp(known) }

  const reply = await post<SkuRow[]>($appUrl.URL_Product_SmartMatchSku, {
    stockQueryWarehouseId: doc.warehouseId,
    maxQuerySize: 1,
    searchKey: code,
  })
  const refused = (text: string) => (toast(text), {})
  if (!reply.invStaus) return refused(reply.invMessage || '查询商品失败！')
  const [goods] = reply.returnData
  if (!goods) return refused('没有此商品')
  if (goods.skuSwitch === 1 && !(skuCodes && goods.skuCode)) return { goods }

  const units = goods.sysProductUnitList
  const unit = units.length > 1 ? units.find(({ barCode }) => barCode === code) : units[0]
  if (!unit) return refused('没有此商品')
  // The same goods may have come in while the answer was on its way.
  const line = ordinaryLine(doc.lines, { skuId: goods.skuId, unitId: unit.unitId })
  if (line) return { line: countUp(line) }
  doc.lines.push(lineOfSku(goods, unit, doc))
  toast('添加商品成功')
  return { line: doc.lines.at(-1) }
}
