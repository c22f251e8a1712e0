import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { goodsTitle } from '@/common/trade/specifications'
import { decimal } from '@/common/values/numbers'
import { chooseAction, toast } from '@/shell/feedback'
import type { OpenDocument } from '../document'
import { lineOfSku, lineOfUnit, type GoodsUnit, type SkuRow } from '../goods/goods'
import type { Line } from '../line'

/** What came of a code: its line; goods whose specification has to be chosen; or the reason why nothing was counted. */
interface Taken {
  line?: Line
  goods?: SkuRow
  refusal?: string
}

/** A code that stands for one thing alone. */
interface Meaning {
  goods: SkuRow
  unit: GoodsUnit
}

/** What the service said of the codes read so far: another piece of the same goods is counted without asking. */
const known = new WeakMap<OpenDocument, Map<string, Meaning>>()
/** Whether all codes that were still being asked for have come to a line; nothing where none is. */
const waiting = new WeakMap<OpenDocument, Promise<boolean>>()

/** Puts one more piece of the scanned goods into the document, after those that were scanned before. */
export function takeCode(code: string, doc: OpenDocument): Promise<Taken> {
  const before = isEveryCodeTaken(doc)
  const taken = before.then(() => take(code, doc))
  const all = before.then(async isWhole => !!(await taken).line && isWhole)
  waiting.set(doc, all)
  void all.finally(() => waiting.get(doc) === all && waiting.delete(doc))
  return taken
}

/** Whoever goes on to the bill waits for the last code, and stays where it came to nothing. */
export const isEveryCodeTaken = (doc: OpenDocument) => waiting.get(doc) ?? Promise.resolve(true)

async function take(code: string, doc: OpenDocument): Promise<Taken> {
  const again = known.get(doc)?.get(code)
  const line = again && countAgain(again, doc)
  if (line) return { line }

  const reply = await post($appUrl.URL_Product_SmartMatchSku, {
    stockQueryWarehouseId: doc.warehouseId,
    maxQuerySize: 20,
    searchKey: code,
    offSale: doc.kind.onSale === 'skus' ? 0 : 1,
  })
  if (!reply.invStaus) return { refusal: reply.invMessage || '查询商品失败！' }
  const found = reply.returnData
  const goods = found.length > 1 ? await choose(found, code) : found[0]
  if (!goods) return { refusal: found.length ? '没有选择商品' : '没有此商品' }
  if (goods.skuSwitch === 1 && !goods.skuCode) return { goods }

  const unit = goods.sysProductUnitList.find(({ unitId }) => unitId === goods.unitId)!
  if (found.length === 1) known.set(doc, (known.get(doc) ?? new Map()).set(code, { goods, unit }))
  // The same goods may have come in by another of their codes.
  const same = countAgain({ goods, unit }, doc)
  if (same) return { line: same }
  doc.lines.push(lineOfSku(goods, unit, doc))
  toast('添加商品成功')
  return { line: doc.lines.at(-1) }
}

function countAgain({ goods, unit }: Meaning, doc: OpenDocument): Line | undefined {
  const line = lineOfUnit(doc, goods.skuId, unit)
  if (line)
    line.count = decimal(line.count)
      .plus(unit.ratio / line.ratio)
      .toNumber()
  return line
}

/** Labels outlive the list of goods, so that a number may stand on those of others, too. */
async function choose(found: SkuRow[], code: string): Promise<SkuRow | undefined> {
  const texts = found.map(goods => `${goodsTitle(goods)} ${goods.productCode}`)
  const chosen = await chooseAction(texts, `${code}是哪个商品？`)
  return found[texts.indexOf(chosen!)]
}
