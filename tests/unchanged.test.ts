/*
 * Saves a presale, a prepurchase and a stocktaking through the service's actions, then has
 * somebody open, edit and save them on screen without touching a field. The database file is read
 * directly: its rows before the first edit are kept as texts, and after each save no row may read
 * differently. Prices' rights and the box's new size are written before the app is opened.
 */
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { Database } from '../service/database.ts'
import { ask, startService } from './app'
import { aUser } from './user'
import { raw, sql } from '../service/sql.ts'

interface List {
  list: Record<string, string>[]
}

const water = '清岚饮用天然水 350ml'

/**
 * A company in which a colleague has written one document of each kind that can be edited, days ago: boxes hold another
 * number since, one is given away, and the discount, the fee, the tax, the receiver and the deposit are all there.
 */
async function withEverythingAgreed() {
  const service = await startService()
  const main = await ask(service)
  // The first match stands for the whole list, so the search key has to lead to the right record;
  // with an empty list, taking an id from the result throws.
  const first = async (path: string, asked = {}) => (await main<List>(path, asked)).list[0]!
  const { productId } = await first('Product/PageQuery', { searchKey: water })
  const goods = await first('Product/PageQuerySKU', { page: 1, pageSize: 1, searchKey: water })
  const [unit] = (
    await main<{ sysProductUnitList: Record<string, string>[] }[]>('ProductUnit/List', {
      productIdArray: [productId],
    })
  )[0]!.sysProductUnitList.filter(({ unitName }) => unitName === '箱')
  const { userId: busiUserId } = await first('User/PageQuery', { searchKey: '陈' })
  const { accountId } = await first('Account/PageQuery')
  const { warehouseId } = await first('Warehouse/PageQuery')
  const [batch] = await main<object[]>('ExpiryNo/ExpiryList', {
    skuId: goods.skuId,
    stockQueryWarehouseId: warehouseId,
  })
  // Three days back, as the UTC date, with a fixed time. An edit that put today's date in its
  // place would therefore show in the books.
  const [day, time] = [new Date(Date.now() - 3 * 86_400_000).toISOString().slice(0, 10), '09:00:00']
  const line = { productId, skuId: goods.skuId, productUnitId: unit!.unitId, remark: '两箱\n一捆' }
  // The amounts agree with each other: 7 × 100 = 700, and 13 % tax on it is 91. The presale's
  // discount follows from the sum: 10 % of 791 is 79.1, which is what a rate of 90 leaves off.
  const priced = { ...line, offerCount: 7, offerPrice: 100, taxRate: 13, taxAmt: 91 }
  const lines = [priced, { ...line, offerCount: 1, offerPrice: 0, giftFlag: 1 }]
  const order = {
    busiUserId,
    accountId,
    offerDate: `${day} ${time}`,
    otherFee: 5,
    depositAmt: 50,
    remark: '先\n送',
  }
  await main('SaleOffer/Save', {
    ...order,
    offerCode: '预售1',
    customId: (await first('Custom/PageQuery', { searchKey: '江湾妈妈群' })).customId,
    discountRate: 90,
    discountAmt: 79.1,
    isRateAgreed: 1,
    sendStatus: 1,
    sendName: '王',
    sendLinkPhone: '13700000000',
    sendAddress: '后门',
    sendDate: `${day} 00:00:00`,
    sysSaleOfferDetailList: lines,
  })
  await main('BuyOffer/Save', {
    ...order,
    offerCode: '预购1',
    supplierId: (await first('Supplier/PageQuery', { searchKey: '柔云纸业有限公司' })).supplierId,
    sysBuyOfferDetailList: lines,
  })
  // Counted 2 where 3 were on record, so the one that is lost is named with its batch.
  await main('Invtak/Save', {
    busiUserId,
    warehouseId,
    invtakDate: `${day} ${time}`,
    editStatus: 0,
    invtakCode: '盘点1',
    sysInvtakDetailList: [
      {
        ...line,
        productUnitId: goods.unitId,
        currentCount: 3,
        realCount: 2,
        lostExpiry: [{ ...batch, count: 1 }],
      },
    ],
  })
  // Has to come after the three documents: saved later, they would already be written with 12 to a
  // box, and an edit that took the present ratio would change nothing.
  await main('Product/Update', { productId, unitList: [{ unitId: unit!.unitId, ratio: 12 }] })
  return { service, main }
}

const ledgers = ['Doc', 'DocLine', 'MoneyMove', 'PartnerMove', 'StockMove', 'SerialFlow', 'WriteOff', 'Annex']
/** That it was sent once more, and for a draft the number that it takes each time. */
const ofSending = ['code', 'tryId', 'sentTime', 'formId', 'lineId']

// Without a login name `aUser` signs in with the service's own account.
test.each([
  ['the owner', undefined],
  ['a seller who neither sees nor changes prices', '13800000002'],
])('%s saves a document on which he changed nothing, and the books are as before', async (_, as) => {
  const { service, main } = await withEverythingAgreed()
  const { roleId } = (await main<List>('Role/PageQuery')).list[0]!
  const menuList = ['10001', '30001', '30007'].map(menuId => ({ menuId, menuValue: '1110000000' }))
  await main('RoleMenu/Save', { roleId, menuList })
  const db = new Database(join(service.folder, 'karvo.db'))
  onTestFinished(() => db.close())
  // Leaves the owner as he is, so this matters only to the run with the seller.
  db.run(sql`UPDATE User SET pricePerm = '111111101' WHERE isAdmin = 0`)
  // The table's name goes into the text, so that equal rows of two tables stay apart. Columns in
  // `ofSending` become empty rather than being dropped, in whichever table they occur.
  const books = () =>
    ledgers.flatMap(table =>
      db
        .all(sql`SELECT * FROM ${raw(table)}`)
        .map(row =>
          JSON.stringify({ table, ...row }, (name, value) => (ofSending.includes(name) ? '' : value)),
        ),
    )

  const before = new Set(books())
  const user = await aUser({ service, as })
  for (const entry of ['预售', '预购', '盘点']) {
    await user.opens('应用', entry)
    // The codes given above are the entry's name and a 1, such as 预售1, so one word finds both the
    // page and the document.
    await user.taps(`${entry}1`)
    await user.taps('编辑')
    await user.saves(entry === '盘点' ? '保存为草稿' : '保存')
    // `before` is not renewed between rounds, so what an earlier save changed would still be found
    // here.
    expect(books().filter(row => !before.has(row))).toEqual([])
    await user.page.goto(service.address)
  }
})
