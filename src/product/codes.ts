import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { dateText } from '@/common/values/dates'
import { toNumber } from '@/common/values/numbers'
import { hasSkuCodes, type Product, type Sku } from './product'

/** Whether other goods, or another unit or SKU of these, carry the code. */
export async function isCodeTaken(product: Product, barCode: string): Promise<boolean> {
  const { units, skus, savedCodes } = product
  const own = hasSkuCodes(product) ? skus.map(sku => sku.skuCode) : units.map(unit => unit.barCode)
  if (own.includes(barCode)) return true
  if (savedCodes.includes(barCode)) return false
  const reply = await post($appUrl.URL_Product_CheckBarCodeRepeat, { barCode })
  // Without an answer the code is taken as it is: saving checks it again.
  return reply.invStaus && reply.returnData
}

/** A barcode for goods that came without one: "680" and the moment. */
export const inventedBarcode = () => dateText(Date.now(), '680MddssSSS')

interface CodeRule {
  prefixCode: string
  middleCode: string
  suffixCode: string
}

/** Codes that count up: GT00, 0520 and 1 make GT0005201, GT0005202 …, and 0001 keeps its zeros. */
export function codeByRule({ prefixCode, middleCode, suffixCode }: CodeRule, position: number): string {
  const number = String(toNumber(suffixCode) + position).padStart(suffixCode.length, '0')
  return prefixCode + middleCode + number.slice(-4)
}

/** Saved SKUs keep the codes that are printed on their labels. */
export function giveCodes(skus: Sku[], rule: CodeRule): void {
  skus
    .filter(sku => !sku.isSaved || !sku.skuCode)
    .forEach((sku, position) => (sku.skuCode = codeByRule(rule, position)))
}

/** Gives every SKU without a code the company's next free one; the answer says what went wrong. */
export async function drawCodes(skus: Sku[]): Promise<string | undefined> {
  const bare = skus.filter(sku => !sku.skuCode)
  if (!bare.length) return '条码已生成！'
  const reply = await post($appUrl.URL_Product_DrawSkuCodes, { count: bare.length })
  if (!reply.invStaus) return reply.invMessage || '获取编码失败！'
  bare.forEach((sku, i) => (sku.skuCode = reply.returnData[i]!))
}
