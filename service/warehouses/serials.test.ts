/*
 * Checks that serial numbers follow their pieces through sales, storage documents, transfers,
 * counts and voided documents, above all where pieces moved without their numbers being named.
 * Each test has a company of its own in memory. The first one writes documents and ledger entries
 * directly; the others work through the requests that cookers wraps, and expect checkBooks to
 * return an empty list. More numbers than pieces may stand in a warehouse for a while, until its
 * stock runs out and shows which ones must have gone.
 */
import { expect, test } from 'vitest'
import type { AfterCount } from '../action.ts'
import { checkBooks } from '../books.ts'
import { enterSerials, sendSerials, voidSerials } from '../ledger/serials.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'
import { today } from '../time.ts'

test('a line is offered what lies in its warehouse, a return what was sold, and nobody what never came in', () => {
  const { ask, as, db, userId } = testCompany()
  const { companyId, branchId } = db.one(sql`SELECT * FROM User WHERE userId = ${userId}`)!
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
  // Writes the document row itself and hands back what the ledger functions take, so that serials
  // can be entered and sent without a document's own action.
  const post = (type: number, code: string) => {
    const doc = { docId: code, companyId, type, code, busiDate: '2026-05-01T10:00:00' }
    const people = { busiUserId: userId, createUserId: userId, createTime: doc.busiDate }
    db.insert('Doc', { ...doc, branchId, ...people })
    return { ...doc, isWaiting: false }
  }
  const line = { skuId: 'sku', warehouseId }

  enterSerials(db, post(301, 'JH1'), line, ['B1'])
  // B1 came in with a document that is now void. No valid movement of it is left, so it turns up
  // in none of the lists below.
  db.update('Doc', { isWriteBack: 1 }, { docId: 'JH1' })
  voidSerials(db, 'JH1')
  // The search finds A1 although it is typed in lower case.
  const [sold] = ask('SerialNo/SeriList', { status: 1, ...line, searchKey: 'a1' })
  sendSerials(db, post(201, 'XS1'), line, [sold.serialId])

  expect(offered({ status: 1 })).toEqual(['A2'])
  expect(offered({ status: 1, warehouseId: 'elsewhere' })).toEqual([])
  expect(offered({ status: '3' })).toEqual(['A1'])
  expect(ask('SerialNo/PageQueryForSeriList', { status: 3 })).toMatchObject({
    list: [{ serialNo: 'A1', productName: '电饭煲', unitName: '台', warehouseName: '默认仓库' }],
    total: 1,
  })
  // Newest first. Opening stock has no document, so its id and date are null.
  expect(ask('SerialNo/SerialFlow', { serialId: sold.serialId }).list).toMatchObject([
    { busiName: '销售', busiType: 201, busiId: 'XS1', busiCode: 'XS1' },
    { busiName: '期初库存', busiId: null, busiDate: null },
  ])

  // Who may use no warehouse learns of no number in one, but takes back what was sold.
  ask('Role/Save', { roleName: '店员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  ask('User/Save', { type: 2, userName: '李', loginName: 'li', loginPassword: '123456', roleIds: roleId })
  const clerk = as(db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'li'`))
  expect(clerk('SerialNo/PageQueryForSeriList').total).toBe(0)
  expect(clerk('SerialNo/SerialFlow', { serialId: sold.serialId }).total).toBe(0)
  // No warehouse is sent. With status 1 the user's own scope still applies and leaves nothing; any
  // other status is narrowed only by what the body says, so the sold A1 is offered.
  const listed = (status: number) => clerk('SerialNo/SeriList', { skuId: 'sku', status })
  expect([listed(1), listed(3)]).toMatchObject([[], [{ serialNo: 'A1' }]])
})

/** The day of what is typed later, and what is answered about the count since. */
type Late = [day?: string, answer?: AfterCount]

/** Three rice cookers with their numbers in one warehouse, and an empty one behind it. */
function cookers() {
  const { db, ask } = testCompany()
  const { warehouseId } = ask('Warehouse/PageQuery').list[0]
  ask('Warehouse/Save', { warehouseCode: '2', warehouseName: '后仓' })
  // The new warehouse is expected second in the list, after the one that the company starts with.
  const behind = ask('Warehouse/PageQuery').list[1].warehouseId
  const productUnitId = ask<string>('Unit/Save', { unitName: '台' })
  const numbers = ['A1', 'A2', 'A3']
  ask('Product/Save', {
    productCode: 'SP1',
    productName: '电饭煲',
    classId: ask('ProductClass/RootQuery').classId,
    isSerial: 1,
    unitList: [{ unitId: productUnitId }],
    skuList: [{ skuId: 'sku', upStatus: 1 }],
    initStockList: [{ skuId: 'sku', warehouseId, initStock: 3, serialInitNoArray: numbers }],
  })
  const [{ productId }] = ask('Product/PageQuery').list
  const listed = (fields: object) =>
    ask<{ serialId: string; serialNo: string }[]>('SerialNo/SeriList', { skuId: 'sku', ...fields })
  // No searchKey is sent, so numbers that seem to have left unnamed don't show up here.
  const held = (place = warehouseId) =>
    listed({ status: 1, warehouseId: place }).map(({ serialNo }) => serialNo)
  // Asked without a status, so numbers that have left are found too. The ids come in the order of
  // the listing, not of `wanted`, and an unknown number is dropped silently.
  const named = (wanted: string[]) =>
    listed({})
      .filter(({ serialNo }) => wanted.includes(serialNo))
      .map(({ serialId }) => serialId)
  const line = { skuId: 'sku', productUnitId }
  const { typeId } = ask('StorageType/PageQuery', { storageType: 2 }).list[0]
  return {
    db,
    ask,
    warehouseId,
    behind,
    held,
    // The opening quantity follows from the numbers given, so the two can't disagree.
    openWith: (serialInitNoArray: string[]) => {
      const held = { skuId: 'sku', warehouseId, initStock: serialInitNoArray.length, serialInitNoArray }
      return ask('Product/Update', { productId, initStockList: [held] })
    },
    turnNumbers: (isSerial: number) => ask('Product/Update', { productId, isSerial }),
    // Without serials the pieces leave unnamed.
    takeOut: (outCount: number, serials: string[] = [], place = warehouseId, ...late: Late) =>
      ask<string>(
        'Outstorage/Save',
        {
          typeId,
          warehouseId: place,
          outstorageDate: late[0],
          sysOutstorageDetailList: [{ ...line, outCount, serialIdArray: named(serials) }],
        },
        late[1],
      ),
    /** With their numbers, or one piece without. */
    bringIn: (serialNoArray: string[], ...late: Late) =>
      ask<string>(
        'Instorage/Save',
        {
          typeId: ask('StorageType/PageQuery', { storageType: 1 }).list[0].typeId,
          warehouseId,
          instorageDate: late[0],
          sysInstorageDetailList: [{ ...line, inCount: serialNoArray.length || 1, serialNoArray }],
        },
        late[1],
      ),
    count: (realCount: number, found: object, place = warehouseId) => {
      // The book figure and its time are read just before saving and sent along. A count of 2
      // against 3 in the books thus means one piece lost, which `found` names.
      const [{ realCount: currentCount, countedAt }] = ask('Invtak/BookList', {
        warehouseId: place,
        skuIds: ['sku'],
      })
      return ask<string>('Invtak/Save', {
        warehouseId: place,
        editStatus: 1,
        sysInvtakDetailList: [{ ...line, realCount, currentCount, countedAt, ...found }],
      })
    },
    // With outStatus 0 the transfer is saved but not shipped; Trans/BatchOutStorage does that
    // later.
    carry: (transCount: number, outStatus = 1) =>
      ask<string>('Trans/Save', {
        outWarehouseId: warehouseId,
        inWarehouseId: behind,
        outStatus,
        sysTransDetailList: [{ ...line, transCount }],
      }),
    named,
    /** What last happened to a number. */
    lastOf: (serialNo: string) => ask('SerialNo/SerialFlow', { serialId: named([serialNo])[0] }).list[0],
  }
}

test('numbers that nobody named are gone with the pieces, under the document that took them, and come back with it', () => {
  const { db, ask, held, takeOut, lastOf } = cookers()
  // One piece is left of three, but nothing tells which, so all three numbers stay.
  const unnamed = takeOut(2)
  expect(held()).toEqual(['A1', 'A2', 'A3'])
  // Now 3 - 2 - 1 = 0 pieces are left, so A1 and A2 can only have gone with the unnamed document.
  const last = takeOut(1, ['A3'])
  expect(held()).toEqual([])
  expect(lastOf('A1')).toMatchObject({ busiId: unnamed })
  expect(checkBooks(db)).toEqual([])

  ask('Outstorage/WriteBack', { outstorageIds: last })
  // One piece is back, and it is the one whose number was named; A1 and A2 stay with the other
  // document.
  expect(held()).toEqual(['A3'])
  ask('Outstorage/WriteBack', { outstorageIds: unnamed })
  expect(held()).toEqual(['A1', 'A2', 'A3'])
  expect(checkBooks(db)).toEqual([])
})

test('a transfer carries along what nobody named, also when it is found out later that it did', () => {
  const { db, ask, behind, held, takeOut, carry, lastOf, turnNumbers } = cookers()
  turnNumbers(0)
  const transIds = carry(2, 0)
  expect(held()).toEqual(['A1', 'A2', 'A3'])
  ask('Trans/BatchOutStorage', { transIds })
  // One piece lies here and two behind, yet the numbers all stand here, since it is still open
  // which of them went along.
  expect([held(), held(behind)]).toEqual([['A1', 'A2', 'A3'], []])
  expect(() => turnNumbers(1)).toThrow('该商品已有库存，不可开启序列号')
  const sold = takeOut(1, [], behind)
  // A2 takes the last piece from the first warehouse, so A1 and A3 must have been on the transfer.
  // Both now stand behind, although only one piece is left there.
  takeOut(1, ['A2'])
  expect([held(), held(behind)]).toEqual([[], ['A1', 'A3']])
  // This empties the warehouse behind, which leaves A3 for the earlier document that named
  // nothing.
  takeOut(1, ['A1'], behind)
  expect(lastOf('A3')).toMatchObject({ busiId: sold })
  turnNumbers(1)
  // Both pieces that the transfer brought have left again by now, and voiding it is refused.
  expect(() => ask('Trans/WriteBack', { transIds })).toThrow('不可作废')
  expect(checkBooks(db)).toEqual([])
})

test('whoever holds a piece in his hand finds its number, though another one was taken for it', () => {
  const { db, ask, warehouseId, held, takeOut, lastOf } = cookers()
  const first = takeOut(1)
  const others = takeOut(2)
  ask('Outstorage/WriteBack', { outstorageIds: others })
  // All three numbers were gone and two came back with the voided document. Which one stays away
  // is not fixed, so it is worked out here.
  const [gone] = ['A1', 'A2', 'A3'].filter(serialNo => !held().includes(serialNo))
  const find = (fields: object) =>
    ask('SerialNo/SeriList', { skuId: 'sku', status: 1, warehouseId, ...fields })
  const [found] = find({ searchKey: gone })
  // Two numbers in stock and the chosen one make three, even without a searchKey.
  expect(find({ serialIdArray: [found.serialId] })).toHaveLength(3)
  // The number put down to the first document now leaves by name under another, so the first needs
  // a different one. It gets it when the last piece goes below.
  takeOut(1, [gone!])
  takeOut(1, [held()[0]!])
  expect(held()).toEqual([])
  expect([lastOf('A1'), lastOf('A2'), lastOf('A3')]).toContainEqual(
    expect.objectContaining({ busiId: first }),
  )
  expect(checkBooks(db)).toEqual([])
})

test('a document that named no number is made void, though one that seemed to leave with it has come in again', () => {
  const { db, ask, held, takeOut, bringIn, lastOf } = cookers()
  takeOut(2)
  const last = takeOut(1)
  const gone = ['A1', 'A2', 'A3'].find(serialNo => lastOf(serialNo).busiId === last)!
  // The number is back by a document of its own. Voiding the other one then leaves 3 - 2 + 1 = 2
  // pieces but a single number in stock, because the same number can't come in twice.
  const back = bringIn([gone])
  ask('Outstorage/WriteBack', { outstorageIds: last })
  expect(held()).toEqual([gone])
  expect(lastOf(gone)).toMatchObject({ busiId: back })
  expect(checkBooks(db)).toEqual([])
})

test('a number that seemed to leave twice with the same document is in stock again once that is void', () => {
  const { db, ask, held, takeOut, bringIn, lastOf } = cookers()
  // Makes four pieces with three numbers, so that taking out four empties the warehouse and takes
  // the numbers along.
  const instorageIds = bringIn([])
  const outstorageIds = takeOut(4)
  bringIn(['A1'])
  // Takes away the one piece in stock, so A1 has to leave again, and it goes to the same document
  // as before.
  ask('Instorage/WriteBack', { instorageIds })
  expect([held(), lastOf('A1').busiId]).toEqual([[], outstorageIds])
  ask('Outstorage/WriteBack', { outstorageIds })
  expect(held()).toEqual(['A1', 'A2', 'A3'])
  expect(checkBooks(db)).toEqual([])
})

test('a piece that was carried to another warehouse without a word has its number where a count finds it', () => {
  const { db, ask, behind, held, count } = cookers()
  // The books have no piece behind, so the one counted there is a surplus, and its number is taken
  // over from the first warehouse.
  const invtakIds = count(1, { surplusSerialno: ['A2'] }, behind)
  expect([held(), held(behind)]).toEqual([['A1', 'A3'], ['A2']])
  // A1 already stands in the very warehouse that is counted, so it can't be a surplus there.
  expect(() => count(4, { surplusSerialno: ['A1'] })).toThrow('序列号A1已存在')
  ask('Invtak/WriteBack', { invtakIds })
  expect([held(), held(behind)]).toEqual([['A1', 'A2', 'A3'], []])
  expect(checkBooks(db)).toEqual([])
})

test('a number that was misread is put right in the opening stock, once what was written of it is void', () => {
  const { db, ask, held, takeOut, openWith } = cookers()
  const outstorageIds = takeOut(1, ['A1'])
  // Leaving A1 out of the new list would remove a number that a valid document has taken out.
  expect(() => openWith(['A2', 'A3', 'A7'])).toThrow('序列号A1已有后续单据')
  ask('Outstorage/WriteBack', { outstorageIds })
  openWith(['A2', 'A3', 'A7'])
  expect(held()).toEqual(['A2', 'A3', 'A7'])
  // The voided document still shows A1, although the opening stock no longer has it.
  const written = ask('Outstorage/Detail', { outstorageId: outstorageIds, isQuerySerialAndExpiry: 1 })
  expect(written.sysOutstorageDetailList).toMatchObject([{ serialNoString: 'A1' }])
  expect(checkBooks(db)).toEqual([])
})

test('numbers that a count has found or missed go over to the documents that are typed later, where it stands', () => {
  const { db, ask, warehouseId, held, takeOut, bringIn, count, named, lastOf } = cookers()
  const yesterday = `${today(new Date(Date.now() - 86_400_000))} 12:00:00`
  count(2, { lostSerialid: named(['A1']) })
  const scanned = { skuId: 'sku', status: 1, warehouseId, searchKey: 'A1' }
  // A1 is missing since the count, but whoever types the whole number is still offered it.
  expect(ask('SerialNo/SeriList', scanned)).toMatchObject([{ serialNo: 'A1' }])
  expect(() => count(1, { lostSerialid: named(['A1']) })).toThrow('序列号A1不在库中')
  // When the count stands, a document dated before it has to name the numbers that the count
  // missed; a bare quantity is refused.
  expect(() => takeOut(1, [], warehouseId, yesterday, 'stands')).toThrow('请录入相同的序列号')
  const takenOut = takeOut(1, ['A1'], warehouseId, yesterday, 'stands')
  expect(lastOf('A1')).toMatchObject({ busiId: takenOut })

  count(4, { surplusSerialno: ['B1', 'B2'] })
  // Without a date before the count this would be a second arrival of B1, so it is refused before
  // any question about the count comes up.
  expect(() => bringIn(['B1', 'B2'], undefined, 'ask')).toThrow('序列号B1已存在')
  expect(() => bringIn(['B1', 'B2'], yesterday, 'ask')).toThrow('商品已盘点过')
  // With "moves" the pieces would come on top of those counted, and B1 would be in stock twice.
  // With "stands" the document takes over the numbers that the count found.
  expect(() => bringIn(['B1', 'B2'], yesterday, 'moves')).toThrow('序列号B1已存在')
  const broughtIn = bringIn(['B1', 'B2'], yesterday, 'stands')
  expect(lastOf('B1')).toMatchObject({ busiId: broughtIn })

  expect(held()).toEqual(['A2', 'A3', 'B1', 'B2'])
  // 3 - 1 + 2 = 4: the two later documents explain the counts and don't change the stock again.
  expect(ask('Stock/PageQuery').list).toMatchObject([{ realCount: 4 }])
  expect(checkBooks(db)).toEqual([])
})
