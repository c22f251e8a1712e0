import { seenPrices } from '@/common/trade/prices'
import { addDays } from '@/common/values/dates'
import { toNumber } from '@/common/values/numbers'
import { changedOpening, place } from './openingStock'
import { hasSerials, hasSkuCodes, type OpeningStock, type Prices, type Product } from './product'

/** Prices that the user may not see are the service's to keep, and to begin with. */
export const pricesOf = (row: Prices) =>
  Object.fromEntries(seenPrices().map(({ name }) => [name, toNumber(row[name])]))

/** What new and changed goods have in common. The service reads `isNew` 1 as "known already". */
function common(product: Product) {
  const { productCode, productName, classId, remark, specs, units, skus } = product
  const skuOpen = specs.length ? 1 : 0
  return {
    productCode,
    productName,
    classId,
    remark,
    skuOpen,
    warningSwitch: Number(product.warningSwitch),
    isSerial: Number(hasSerials(product)),
    isExpiry: Number(product.isExpiry),
    validDayNum: toNumber(product.validDayNum),
    isOpenSkuCode: Number(hasSkuCodes(product)),
    unitList: units.map((unit, index) => ({
      unitId: unit.unitId,
      unitName: unit.unitName,
      // With a code on every SKU, one that stands for all of them would only mislead a scan.
      barCode: (!hasSkuCodes(product) && unit.barCode) || null,
      isMain: index === 0 ? 1 : 0,
      ratio: toNumber(unit.ratio),
      ...(!skuOpen && pricesOf(unit)),
    })),
    skuList: skus.map(sku => ({
      skuId: sku.skuId,
      isAnnex: sku.pictures.some(({ annex }) => annex) ? 1 : 0,
      upStatus: sku.upStatus,
      isDel: 0,
      isNew: Number(sku.isSaved),
      lowStock: toNumber(sku.lowStock),
      highStock: toNumber(sku.highStock),
      ...(skuOpen
        ? { ...pricesOf(sku), skuCode: sku.skuCode || null }
        : { specification: sku.specification }),
    })),
    specValList: specs.flatMap(({ specId, values }) =>
      values.map(({ specValId, specValName, isSaved }) => ({
        specId,
        specValId,
        specValName,
        isNew: Number(isSaved),
      })),
    ),
    skuSepcValList: skus.flatMap(({ skuId, specValIds, isSaved }) =>
      specValIds.map((specValId, i) => ({
        skuId,
        specValId,
        specId: specs[i]!.specId,
        isNew: Number(isSaved),
      })),
    ),
    annexList: skus.flatMap(({ skuId, pictures }) =>
      pictures
        .flatMap(({ annex }) => annex ?? [])
        .map(({ annexName, relativePath }, i) => ({
          skuId,
          annexName,
          relativePath,
          isMainImg: i === 0 ? 1 : 0,
        })),
    ),
  }
}

const figures = ({ initStock, initPrice }: Partial<OpeningStock> = {}) => ({
  initStock: toNumber(initStock),
  initPrice: toNumber(initPrice),
})

/** Of the count and the cost, what was not changed is left out: a colleague may have put it right meanwhile. */
function openingBody(
  product: Product,
  rows: OpeningStock[],
  befores: Pick<Product, 'openingStock'>[] = [{ openingStock: [] }],
) {
  const productUnitId = product.units[0]!.unitId
  const former = (row: OpeningStock) =>
    befores.map(({ openingStock }) => figures(openingStock.find(other => place(other) === place(row))))
  const placed = ({ warehouseId, skuId }: OpeningStock) => ({ warehouseId, skuId, productUnitId })
  return {
    initStockList: rows.map(row => ({
      ...placed(row),
      ...changes(figures(row), former(row)),
      isDel: 0,
      serialInitNoArray: hasSerials(product) ? row.serials : [],
    })),
    expiryStockList: rows.flatMap(row => {
      if (!product.isExpiry || !row.batch) return []
      const { expiryNo, productDate, validDayNum } = row.batch
      // Goods that were given their shelf life after the batch was entered have it all the same.
      const days = toNumber(validDayNum || product.validDayNum)
      return {
        ...placed(row),
        expiryNo,
        productDate,
        validDayNum: days,
        overdueDate: productDate && addDays(productDate, days),
      }
    }),
  }
}

export function newProductBody(product: Product) {
  const held = product.openingStock.filter(({ initStock }) => toNumber(initStock) > 0)
  return {
    ...common(product),
    ctype: 1,
    specList: product.specs.map(({ specId, specName }) => ({ specId, specName })),
    ...openingBody(product, held),
  }
}

/**
 * What was changed of saved goods since they were opened, and nothing else: a colleague may have changed the rest
 * meanwhile. Their code, kind and specifications stay, and their stock is kept by documents, but for what it began with.
 * What was sent without an answer may be kept or not: it counts as changed, also where the user went back to what it was
 * before.
 */
export function changedProductBody(product: Product, opened: Product, unanswered: Product[] = []) {
  const { unitList, skuList, specValList, skuSepcValList, annexList, ...fields } = common(product)
  const forms = [opened, ...unanswered]
  const befores = forms.map(common)
  const opening = changedOpening(product, forms)
  const picturesOf = (list: typeof annexList, id: string) =>
    JSON.stringify(list.filter(({ skuId }) => skuId === id))
  const repictured = new Set(
    skuList
      .map(({ skuId }) => skuId)
      .filter(skuId =>
        befores.some(before => picturesOf(annexList, skuId) !== picturesOf(before.annexList, skuId)),
      ),
  )
  const formerPictures = (id: string) =>
    befores
      .flatMap(before => before.annexList)
      .filter(({ skuId }) => skuId === id)
      .map(({ relativePath }) => relativePath)
  const formerUnits = new Set(befores.flatMap(before => before.unitList.map(({ unitId }) => unitId)))
  for (const { unitId } of unitList) formerUnits.delete(unitId)
  return {
    productId: product.productId,
    ...changes(fields, befores),
    unitList: [
      ...[...formerUnits].map(unitId => ({ unitId, isDel: 1 })),
      ...asOpened(
        changedRows(
          'unitId',
          unitList,
          befores.map(before => before.unitList),
        ),
        forms,
      ),
    ],
    skuList: changedRows(
      'skuId',
      // The pictures of a SKU that names `isAnnex` are those in the list, and what a colleague added since.
      skuList.map(({ isAnnex, ...sku }) =>
        repictured.has(sku.skuId)
          ? { ...sku, isAnnex, before: { pictures: formerPictures(sku.skuId) } }
          : sku,
      ),
      befores.map(before => before.skuList.map(({ isAnnex: _, ...sku }) => sku)),
    ),
    specValList: specValList.filter(({ isNew }) => !isNew),
    skuSepcValList: skuSepcValList.filter(({ isNew }) => !isNew),
    annexList: annexList.filter(({ skuId }) => repictured.has(skuId)),
    ...(opening.length && openingBody(product, opening, forms)),
  }
}

/**
 * Units go with how many pieces each held when the goods were opened, or sent without an answer, 0 where they had none: what
 * is said of a box of 12 is not meant for one of 24.
 */
export const asOpened = <Row extends { unitId?: string }>(rows: Row[], befores: Pick<Product, 'units'>[]) =>
  rows.map(row => {
    const ratio = befores.map(({ units }) => units.find(({ unitId }) => unitId === row.unitId)?.ratio)
    return { ...row, before: { ratio: ratio.map(toNumber) } }
  })

/** The fields of a record that are not what they were each time. */
const changes = <T extends object>(now: T, befores: Partial<T>[]): Partial<T> =>
  Object.fromEntries(
    Object.entries(now).filter(([name, value]) => befores.some(before => value !== before[name as keyof T])),
  ) as Partial<T>

/** Rows with their key and the fields that were changed; rows that stayed as they were are left out. */
export function changedRows<T extends object>(key: keyof T, now: T[], befores: T[][]) {
  const old = befores.map(rows => new Map(rows.map(row => [row[key], row])))
  return now
    .map(row => ({
      row,
      changed: changes(
        row,
        old.map(rows => rows.get(row[key]) ?? {}),
      ),
    }))
    .filter(({ changed }) => Object.keys(changed).length)
    .map(({ row, changed }) => ({ ...changed, [key]: row[key] }))
}
