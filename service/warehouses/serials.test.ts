import { expect, test } from 'vitest'
import { enterSerials, sendSerials, voidSerials } from '../ledger/serials.ts'
import { testCompany } from '../testing.ts'

test('a line is offered what lies in its warehouse, a return what was sold, and nobody what never came in', () => {
  const { ask, db, userId } = testCompany()
  const { companyId, branchId } = db.one('SELECT * FROM User WHERE userId = ?', userId)!
  const { warehouseId } = ask('Warehouse/PageQuery').list[0]
  ask('Product/Save', {
    productCode: 'SP1',
    productName: '电饭煲',
    classId: ask('ProductClass/RootQuery').classId,
    isSerial: 1,
    unitList: [{ unitId: ask<string>('Unit/Save', { unitName: '台' }) }],
    skuList: [{ skuId: 'sku', upStatus: 1 }],
    initStockList: [
      { skuId: 'sku', warehouseId, initStock: 2, initPrice: 180, serialInitNoArray: ['A1', 'A2'] },
    ],
  })
  const offered = (fields: object) =>
    ask<{ serialNo: string }[]>('SerialNo/SeriList', { skuId: 'sku', warehouseId, ...fields }).map(
      ({ serialNo }) => serialNo,
    )
  const post = (type: number, code: string) => {
    const doc = { docId: code, companyId, type, code, busiDate: '2026-05-01T10:00:00' }
    const people = { busiUserId: userId, createUserId: userId, createTime: doc.busiDate }
    db.insert('Doc', { ...doc, branchId, ...people })
    return { ...doc, isWaiting: false }
  }
  const line = { skuId: 'sku', warehouseId }

  enterSerials(db, post(301, 'JH1'), line, ['B1'])
  db.update('Doc', { isWriteBack: 1 }, { docId: 'JH1' })
  voidSerials(db, 'JH1')
  const [sold] = ask('SerialNo/SeriList', { status: 1, ...line, searchKey: 'a1' })
  sendSerials(db, post(201, 'XS1'), line, [sold.serialId])

  expect(offered({ status: 1 })).toEqual(['A2'])
  expect(offered({ status: 1, warehouseId: 'elsewhere' })).toEqual([])
  expect(offered({ status: '3' })).toEqual(['A1'])
  expect(ask('SerialNo/PageQueryForSeriList', { status: 3 })).toMatchObject({
    list: [{ serialNo: 'A1', productName: '电饭煲', unitName: '台', warehouseName: '默认仓库' }],
    total: 1,
  })
  expect(ask('SerialNo/SerialFlow', { serialId: sold.serialId }).list).toMatchObject([
    { busiName: '销售', busiType: 201, busiId: 'XS1', busiCode: 'XS1' },
    { busiName: '期初库存', busiId: null, busiDate: null },
  ])
})

test('numbers that nobody named leave with the last piece, and come back with it', () => {
  const { ask } = testCompany()
  const { warehouseId } = ask('Warehouse/PageQuery').list[0]
  ask('Warehouse/Save', { warehouseCode: '2', warehouseName: '后仓' })
  const inWarehouseId = ask('Warehouse/PageQuery').list[1].warehouseId
  const productUnitId = ask<string>('Unit/Save', { unitName: '台' })
  ask('Product/Save', {
    productCode: 'SP1',
    productName: '电饭煲',
    classId: ask('ProductClass/RootQuery').classId,
    isSerial: 1,
    unitList: [{ unitId: productUnitId }],
    skuList: [{ skuId: 'sku', upStatus: 1 }],
    initStockList: [{ skuId: 'sku', warehouseId, initStock: 2, serialInitNoArray: ['A1', 'A2'] }],
  })
  const [{ productId }] = ask('Product/PageQuery').list
  const turn = (isSerial: number) => ask('Product/Update', { productId, isSerial })
  const held = (warehouseId: string) =>
    ask('SerialNo/SeriList', { skuId: 'sku', status: 1, warehouseId }).map(
      (serial: { serialNo: string }) => serial.serialNo,
    )
  turn(0)
  const line = { skuId: 'sku', productUnitId }
  const transIds = ask('Trans/Save', {
    outWarehouseId: warehouseId,
    inWarehouseId,
    outStatus: 0,
    sysTransDetailList: [{ ...line, transCount: 2 }],
  })
  expect(held(warehouseId)).toEqual(['A1', 'A2'])
  ask('Trans/BatchOutStorage', { transIds })
  expect(held(inWarehouseId)).toEqual(['A1', 'A2'])

  const [{ typeId }] = ask('StorageType/PageQuery', { storageType: 2 }).list
  const takeOne = () =>
    ask<string>('Outstorage/Save', {
      typeId,
      warehouseId: inWarehouseId,
      sysOutstorageDetailList: [{ ...line, outCount: 1 }],
    })
  takeOne()
  expect(() => turn(1)).toThrow('该商品已有库存，不可开启序列号')
  const outstorageIds = takeOne()
  expect(held(inWarehouseId)).toEqual([])
  ask('Outstorage/WriteBack', { outstorageIds })
  expect(held(inWarehouseId)).toEqual(['A1', 'A2'])
  takeOne()
  turn(1)
})
