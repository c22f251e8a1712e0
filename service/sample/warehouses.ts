/*
 * Sets up warehouses with their areas and shelf places, then the accounts, and in a second chapter
 * gives drinks their places. Ids come from the service, so each level is saved, listed again and
 * only then used for the level below. `shelfChapter` needs products and places that exist, so it
 * has to run after `warehouseChapter`.
 */
import type { Act } from './act.ts'

/** The first is the one that the company began with. */
const warehouses = [
  { warehouseCode: '01', warehouseName: '江湾一号仓', address: '江湾路88号1号库' },
  { warehouseCode: '02', warehouseName: '江湾二号仓', address: '江湾路88号2号库' },
  { warehouseCode: '03', warehouseName: '门店后仓', address: '江湾路126号' },
  { warehouseCode: '04', warehouseName: '冷藏仓', address: '江湾路88号冷库' },
  { warehouseCode: '05', warehouseName: '退换货仓', address: '', remark: '待检退货，检验后移回一号仓' },
]

/** Rows of shelves and the shelves in each. */
const areas: Record<string, string[]> = {
  江湾一号仓: ['A区', 'B区'],
  江湾二号仓: ['A区'],
  门店后仓: ['货架', '地堆'],
}
const shelves = ['01', '02', '03', '04']

const accounts = [
  { accountCode: '6222020212347788', accountName: '江湾支行对公账户', bankName: '江湾支行', initAmt: 86_500 },
  { accountCode: '002', accountName: '微信收款', bankName: '', initAmt: 3_260.5 },
  { accountCode: '003', accountName: '支付宝', bankName: '', initAmt: 1_880 },
]

const codes = (list: string[]) => list.map(code => ({ code }))

export function warehouseChapter(act: Act): void {
  const listed = () =>
    act<{ list: { warehouseId: string; warehouseName: string }[] }>('Warehouse/PageQuery', { pageSize: 50 })
      .list
  const [first, ...others] = warehouses
  // The warehouse that is already there takes on the first name. This comes before the loop, which
  // looks up `areas` by name.
  act('Warehouse/Update', { ...first, warehouseId: listed()[0]!.warehouseId })
  for (const warehouse of others) act('Warehouse/Save', warehouse)

  for (const { warehouseId, warehouseName } of listed()) {
    // Goods that came back are counted before they go on sale again.
    if (warehouseName === '退换货仓') act('Warehouse/Update', { warehouseId, isLock: 1 })
    // 冷藏仓 is not in `areas` and gets the single area 默认区. 江湾一号仓 gets two areas with four shelves
    // each: eight places, A区-01 to B区-04.
    act('WarehouseArea/Save', { warehouseId, areCodeArray: codes(areas[warehouseName] ?? ['默认区']) })
    const { list } = act<{ list: { areaId: string; areaCode: string }[] }>('WarehouseArea/PageQuery', {
      warehouseId,
      pageSize: 50,
    })
    for (const { areaId, areaCode } of list) {
      const places = shelves.map(shelf => `${areaCode}-${shelf}`)
      act('WarehouseLocation/Save', { warehouseId, areaId, locationCodeArray: codes(places) })
    }
  }

  for (const account of accounts) act('Account/Save', account)
}

/** The drinks have their shelves in the first warehouse. */
export function shelfChapter(act: Act): void {
  const { list: drinks } = act<{ list: { skuId: string }[] }>('ProductSkuLocation/PageQuery', { pageSize: 8 })
  // Drinks and places are paired by position, so there must be at least as many places as drinks,
  // or `places[i]` is undefined and throws.
  const { list: places } = act<{ list: { locationId: string }[] }>('WarehouseLocation/PageQuery', {
    pageSize: drinks.length,
  })
  drinks.forEach(({ skuId }, i) =>
    act('ProductSkuLocation/Save', { skuId, locationIdArray: [places[i]!.locationId] }),
  )
}
