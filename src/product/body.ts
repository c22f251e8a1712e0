import { listPrices } from '@/common/trade/prices'
import { addDays } from '@/common/values/dates'
import { toNumber } from '@/common/values/numbers'
import { hasSerials, type OpeningStock, type Prices, type Product } from './product'

export const pricesOf = (row: Prices) =>
  Object.fromEntries(listPrices.map(({ name }) => [name, toNumber(row[name])]))

/** What both ways of saving send. The service reads `isNew` 1 as "known already". */
function common(product: Product) {
  const { productCode, productName, classId, remark, specs, units, skus } = product
  const skuOpen = specs.length ? 1 : 0
  return {
    ...{ productCode, productName, classId, remark, skuOpen },
    warningSwitch: Number(product.warningSwitch),
    isSerial: Number(hasSerials(product)),
    isExpiry: Number(product.isExpiry),
    validDayNum: toNumber(product.validDayNum),
    isOpenSkuCode: Number(product.isOpenSkuCode),
    unitList: units.map((unit, index) => ({
      unitId: unit.unitId,
      unitName: unit.unitName,
      barCode: unit.barCode || null,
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
        ...{ specId, specValId, specValName },
        isNew: Number(isSaved),
      })),
    ),
    skuSepcValList: skus.flatMap(({ skuId, specValIds, isSaved }) =>
      specValIds.map((specValId, i) => ({
        ...{ skuId, specValId, specId: specs[i]!.specId },
        isNew: Number(isSaved),
      })),
    ),
    annexList: skus.flatMap(({ skuId, pictures }) =>
      pictures
        .flatMap(({ annex }) => annex ?? [])
        .map(({ annexName, relativePath }, i) => ({
          ...{ skuId, annexName, relativePath },
          isMainImg: i === 0 ? 1 : 0,
        })),
    ),
  }
}

export function newProductBody(product: Product) {
  const productUnitId = product.units[0]!.unitId
  const held = product.openingStock.filter(({ initStock }) => toNumber(initStock) > 0)
  const stock = ({ warehouseId, skuId, initStock }: OpeningStock) => ({
    ...{ warehouseId, skuId, productUnitId },
    initStock: toNumber(initStock),
  })
  return {
    ...common(product),
    ctype: 1,
    specList: product.specs.map(({ specId, specName }) => ({ specId, specName })),
    initStockList: held.map(row => ({
      ...stock(row),
      isDel: 0,
      initPrice: toNumber(row.initPrice),
      serialInitNoArray: hasSerials(product) ? row.serials : [],
    })),
    expiryStockList: held.flatMap(row => {
      if (!product.isExpiry || !row.batch) return []
      const { expiryNo, productDate, validDayNum } = row.batch
      // Goods that were given their shelf life after the batch was entered have it all the same.
      const days = toNumber(validDayNum || product.validDayNum)
      return {
        ...stock(row),
        ...{ expiryNo, productDate, validDayNum: days },
        overdueDate: productDate && addDays(productDate, days),
      }
    }),
  }
}

/** Code, kind and specifications of saved goods stay, and their stock is kept by documents. */
export const changedProductBody = (product: Product) => ({
  ...common(product),
  productId: product.productId,
  specList: [],
})
