import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { fixed, toNumber, type Numeric } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import { isCodeTaken } from './codes'
import { storedPicture } from './pictures'
import type { Product } from './product'

/** What the public library knows of a barcode. */
export interface KnownGoods {
  goodsName: string | null
  spec: string | null
  price: Numeric
  /** The key of a picture at the picture host. */
  img: string | null
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_BarCodeHouse_Query: KnownGoods
  }
}

/** Begins new goods with their barcode and with what the library knows of it. */
export async function fillFromLibrary(product: Product, barCode: string): Promise<void> {
  const [unit, sku] = [product.units[0]!, product.skus[0]!]
  // It may stand there already.
  const others = { ...product, units: product.units.slice(1) }
  if (await isCodeTaken(others, barCode)) return toast('条形码重复了')
  unit.barCode = barCode
  const reply = await post($appUrl.URL_BarCodeHouse_Query, { barCode })
  if (!reply.invStaus) return toast(reply.invMessage || '没有查到商品资料，请手工填写', 3000)
  const { goodsName, spec, price, img } = reply.returnData
  if (goodsName) product.productName = goodsName
  if (spec) sku.specification = spec
  if (toNumber(price)) unit.salePrice = fixed(price)
  if (img) sku.pictures.push(storedPicture(img, img.split('/').at(-1)!))
}
