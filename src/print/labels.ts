import { fixed, toNumber, type Numeric } from '@/common/values/numbers'

/** How the company prints its goods labels. The flags say 0 for what is printed, 1 for what is left out. */
export interface LabelSettings {
  /** 0: the product's code; 1, 2: the barcode of the goods, as EAN-13 or EAN-128. */
  barCode: number
  /** Width and height of a label and the gap between two, in millimetres. */
  width: number
  height: number
  gap: number
  /** Copies that a label starts with. */
  copies: number | typeof byStock
  productName: number
  specification: number
  /** 0 retail, 1 wholesale, 2 none. */
  price: number
  /** 0 with gaps, 1 with black marks. */
  paper: number
}

/** As many copies as there are goods in stock. */
export const byStock = '按库存量'

/** The service's records of a company that has not chosen yet. */
export const untouchedLabels = {
  size: '60*40',
  barCode: '0',
  gap: '3',
  copies: '1',
  paper: '0',
  price: '0',
  productName: '0',
  specification: '0',
}

/** The settings out of the service's records; none where the company has not set its labels up. */
export function labelSettings(records: { code: string; value: string }[]): LabelSettings | undefined {
  const { size = '', copies, ...rest } = Object.fromEntries(records.map(({ code, value }) => [code, value]))
  if (rest.barCode === undefined) return
  const [width, height] = size.split('*').map(toNumber)
  const numbers = Object.fromEntries(Object.entries(rest).map(([code, value]) => [code, toNumber(value)]))
  return {
    ...numbers,
    width,
    height,
    copies: copies === byStock ? byStock : toNumber(copies),
  } as LabelSettings
}

/** A SKU as lists bring it. */
export interface LabelledSku {
  skuId: string
  /** The product's code as labels bear it: short, and no other goods' code. */
  labelCode: string
  productName: string
  specification: string | null
  skuCode: string | null
  salePrice: Numeric
  pfPrice: Numeric
  avalidCount: Numeric
  sysProductUnitList: { isMain: number; barCode: string | null; unitName: string }[]
}

/** How many labels a SKU gets unless the user says otherwise. */
export const usualCopies = ({ avalidCount }: LabelledSku, settings?: LabelSettings) =>
  Math.max(Math.trunc(settings?.copies === byStock ? toNumber(avalidCount) : toNumber(settings?.copies)), 1)

/** A shop that enters only one selling price sells at that one: no label says that goods cost nothing. */
const priceText = (own: Numeric, other: Numeric) => fixed(toNumber(own) || other)

/** What the label of a SKU tells: its own code goes before the barcode of its main unit. */
export function labelOf(sku: LabelledSku, printCount: number) {
  const { skuId, labelCode, productName, specification } = sku
  const main = sku.sysProductUnitList.find(({ isMain }) => isMain === 1)
  return {
    skuId,
    labelCode,
    productName,
    specification,
    printCount,
    barCode: sku.skuCode || main?.barCode,
    unitName: main?.unitName,
    salePrice: priceText(sku.salePrice, sku.pfPrice),
    pfPrice: priceText(sku.pfPrice, sku.salePrice),
  }
}

export type Label = ReturnType<typeof labelOf>
