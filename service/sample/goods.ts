import { randomUUID } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { today } from '../time.ts'
import type { Act } from './act.ts'
import { colourNames, drawing } from './drawings.ts'
import { type Goods, presets, readSheet } from './goodsSheet.ts'

/** Labels as they come out of the shop's printer: 60 by 40 mm, with name, specification and retail price. */
const labels = {
  size: '60*40',
  gap: '3',
  paper: '0',
  barCode: '0',
  copies: '1',
  productName: '0',
  specification: '0',
  price: '0',
}

/** Some 300 goods of several trades, with pictures and the stock that the shop began with. */
export function goodsChapter(act: Act, { folder }: { folder: string }): void {
  for (const paramCode of ['Serial', 'Batch', 'MultiCode'])
    act('AppParam/Save', { paramCode, paramStatus: 0 })
  for (const [paramName, values] of Object.entries(presets))
    act('SysSpec/Save', { paramName, paramValue: `[${values}]` })

  act('PrintSetting/SaveOrUpdate', {
    type: 2,
    busiType: 1000,
    settingList: Object.entries(labels).map(([code, value]) => ({ code, value })),
  })

  const classOf = classes(act)
  const unitOf = remembered(unitName => act<string>('Unit/Save', { unitName, isDecimal: unitName === '米' }))
  const shelf = `karvo/phoneImg/${today().replaceAll('-', '/')}`
  mkdirSync(join(folder, 'files', shelf), { recursive: true })
  const picture = remembered(drawn => {
    const [shape = '', colour = ''] = drawn.split(' ')
    const key = `${shelf}/${shape}-${colourNames.indexOf(colour)}.png`
    writeFileSync(join(folder, 'files', key), drawing(shape, colour))
    return key
  })
  const { list } = act<{ list: Record<string, string>[] }>('Warehouse/PageQuery', { pageSize: 50 })
  const warehouses = ['江湾一号仓', '门店后仓'].map(
    name => list.find(({ warehouseName }) => warehouseName === name)!.warehouseId!,
  )

  // Lists begin with what was entered last: food and drink, the shop's main trade.
  for (const [number, goods] of readSheet().reverse().entries()) {
    const { days, serial, path, specs } = goods
    const several = specs.length ? 1 : 0
    const skus = crossed(specs)
    const held = opening(goods, number, skus, warehouses)
    act('Product/Save', {
      productCode: act('Billno/Generator', { busiType: 100 }),
      productName: goods.name,
      classId: classOf(path.join()),
      skuOpen: several,
      isOpenSkuCode: several,
      isSerial: serial,
      isExpiry: days ? 1 : 0,
      validDayNum: days,
      warningSwitch: 1,
      unitList: goods.units.map(({ unitName, ratio }) => ({
        unitId: unitOf(unitName),
        ratio,
        ...(several ? {} : { barCode: nextBarcode(), ...prices(goods, ratio) }),
      })),
      skuList: skus.map(({ skuId, values }) => ({
        skuId,
        upStatus: 1,
        lowStock: Math.ceil(usualStock(goods) / 8),
        highStock: usualStock(goods) * 3,
        ...(several && {
          skuCode: nextBarcode(),
          ...prices(goods, values.at(-1)!.specValName === 'XXL' ? 1.1 : 1),
        }),
      })),
      specList: specs,
      specValList: specs.flatMap(spec => spec.values),
      skuSepcValList: skus.flatMap(({ skuId, values }) => values.map(value => ({ ...value, skuId }))),
      annexList: skus.map(({ skuId, values }) => {
        const colour = values.find(({ specValName }) => colourNames.includes(specValName))?.specValName
        const relativePath = picture(`${goods.shape} ${colour ?? colourNames[number % 8]}`)
        return { skuId, isMainImg: 1, annexName: relativePath.split('/').pop(), relativePath }
      }),
      initStockList: held,
      expiryStockList: days ? held.map((row, i) => ({ ...row, ...batch(days, chance(number * 2 + i)) })) : [],
    })
  }
}

/** The ids of the classes by their path, which are added as they come up. */
function classes(act: Act) {
  interface Node {
    classId: string
    className: string
  }
  const root = act<Node>('ProductClass/RootQuery').classId
  const below = (parent: string, className: string) => {
    const find = () =>
      act<Node[]>('ProductClass/SubNodeQuery', { targetNodeClassId: parent }).find(
        node => node.className === className,
      )
    if (!find()) act('ProductClass/AddNode', { targetNodeClassId: parent, className })
    return find()!.classId
  }
  return remembered(path => path.split(',').reduce(below, root))
}

type SpecValue = Goods['specs'][number]['values'][number]

/** One SKU for each combination of values, the last specification changing fastest. */
function crossed(specs: Goods['specs']): { skuId: string; values: SpecValue[] }[] {
  const combinations = specs.reduce<SpecValue[][]>(
    (rows, { values }) => rows.flatMap(row => values.map(value => [...row, value])),
    [[]],
  )
  return combinations.map(values => ({ skuId: randomUUID(), values }))
}

const usualStock = ({ sale, serial }: Goods) =>
  serial ? 8 : Math.round(Math.min(Math.max(6000 / sale, 20), 900))

/** Most lies in the warehouse and a little in the shop's back room; some goods have run out. */
function opening(goods: Goods, number: number, skus: { skuId: string }[], warehouses: string[]) {
  return skus.flatMap(({ skuId }, i) =>
    warehouses.flatMap((warehouseId, place) => {
      const luck = chance(number * 31 + i * 7 + place)
      const share = luck < 0.07 ? 0 : (0.4 + luck) * (place ? 0.2 : 1)
      const initStock = Math.ceil((usualStock(goods) * share) / Math.sqrt(skus.length))
      const serialInitNoArray = Array.from(
        { length: goods.serial ? initStock : 0 },
        (_, piece) => `SN${1000 + number}${place + 1}${String(piece + 1).padStart(3, '0')}`,
      )
      return initStock ? [{ skuId, warehouseId, initStock, initPrice: goods.buy, serialInitNoArray }] : []
    }),
  )
}

/** A batch somewhere in its shelf life; a few are about to expire. */
function batch(days: number, luck: number) {
  const age = Math.floor(luck < 0.05 ? days - 6 : luck * 0.7 * days)
  const day = (shift: number) => today(new Date(Date.now() + shift * 86_400_000))
  const productDate = day(-age)
  return {
    expiryNo: productDate.replaceAll('-', ''),
    productDate,
    overdueDate: day(days - age),
    validDayNum: days,
  }
}

function prices({ sale, buy }: Goods, times: number) {
  const cents = (price: number) => Math.round(price * times * 100) / 100
  return {
    salePrice: cents(sale),
    pfPrice: cents(buy + (sale - buy) * 0.4),
    lowerPrice: cents(buy + (sale - buy) * 0.15),
    buyPrice: cents(buy),
  }
}

let barcodes = 0
/** EAN-13 out of the range that shops give out themselves, so that it never meets a maker's code. */
function nextBarcode(): string {
  const digits = `21${String(++barcodes).padStart(10, '0')}`
  const sum = [...digits].reduce((total, digit, i) => total + Number(digit) * (i % 2 ? 3 : 1), 0)
  return digits + ((10 - (sum % 10)) % 10)
}

/** Varied, yet the same at every start: between 0 and 1. */
const chance = (seed: number) => ((seed * 2654435761) % 4294967296) / 4294967296

function remembered(make: (key: string) => string) {
  const known = new Map<string, string>()
  return (key: string) => {
    const value = known.get(key) ?? make(key)
    known.set(key, value)
    return value
  }
}
