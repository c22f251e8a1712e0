/*
 * Tests pre-orders, to customers and from suppliers, from saving through approval and turning into
 * bills to being made void. Each test sets up a fresh shop with shopWithOrders and sends requests
 * by path, as the administrator or as one of three users. It then compares the order's own state
 * with the debt, the account and the stock. Many end with checkBooks, which must return an empty
 * list. Steps within a test build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { answer } from '../../answer.ts'
import { checkBooks } from '../../books.ts'
import { openSession } from '../../people/session.ts'
import { raw, sql } from '../../sql.ts'
import { shop } from '../testShop.ts'

/** A shop with three people who may do all with pre-orders, and a customer's order of 10 pieces at 3 yuan. */
function shopWithOrders() {
  // The three people share one role, and each gets an ask of his own that sends requests as that
  // user. The plain ask stays with the shop's administrator.
  const at = shop()
  const { db, ask, as, customId, line, sell, productId, piece } = at
  const accountId = db.value<string>(sql`SELECT accountId FROM Account`)
  ask('Role/Save', { roleName: '业务员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  const menuList = ['10001', '30001'].map(menuId => ({ menuId, menuValue: '1111111111' }))
  ask('RoleMenu/Save', { roleId, menuList })
  const people = ['A', 'B', 'C'].map(userName => {
    ask('User/Save', {
      type: 2,
      userName,
      loginName: userName,
      loginPassword: '123456',
      roleIds: roleId,
      pricePerm: '000000000',
    })
    const userId = db.value<string>(sql`SELECT userId FROM User WHERE loginName = ${userName}`)
    return { userId, ask: as(userId) }
  })
  // The fields come last and so win over the defaults. handleAmt is worked out from count alone: a
  // test that sends other lines, a fee or a discount has to send a fitting handleAmt as well.
  const order = (fields = {}, count = 10) => ({
    customId,
    accountId,
    depositAmt: 20,
    handleAmt: count * 3,
    sysSaleOfferDetailList: [
      { productId, skuId: 'water', productUnitId: piece, offerCount: count, offerPrice: 3 },
    ],
    ...fields,
  })
  const detail = (offerId: string) => ask('SaleOffer/Detail', { offerId })
  // Sells part of an order at 3 a piece. The sale line names the order's first line by
  // offerDetailId, which is read afresh because the caller knows only the order, so this serves
  // orders with a single line.
  const turn = (offerId: string, count: number, depositAmt: number, fields = {}) => {
    const offerDetailId = detail(offerId).sysSaleOfferDetailList[0].detailId
    return sell([line(count, 3, { offerDetailId })], { offerId, depositAmt, ...fields })
  }
  return { ...at, accountId, people, order, detail, turn }
}

test('an order is decided on, turned in parts and made void, and its deposit counts once at every step', () => {
  const { db, ask, order, detail, turn, figures } = shopWithOrders()
  const offerId = ask<string>('SaleOffer/Save', order())
  const decide = (auditStatus: number, auditDesc = '') =>
    ask('SaleOffer/Audit', { offerIds: offerId, auditStatus, auditDesc })
  /** State, turning, deposit used; what the customer owes and the account holds. */
  const stands = () => {
    // Read from two places on purpose: the order's own record, and the sums for customer and
    // account. A deposit counted twice would show in the sums though the order looked right.
    const { auditStatus, offerStatus, usedDepositAmt } = detail(offerId)
    const { debt, account } = figures()
    return [auditStatus, offerStatus, usedDepositAmt, debt, account]
  }
  // The deposit of 20 is in the account before anything is sold, so the customer's debt is -20:
  // the shop owes him that much.
  expect(stands()).toEqual([0, 0, 0, -20, 20])
  expect(() => turn(offerId, 1, 0)).toThrow('未审核')
  decide(2, '价格太低')
  expect(detail(offerId)).toMatchObject({ auditStatus: 2, auditDesc: '价格太低', auditUserName: '管理员' })
  expect(() => decide(2)).toThrow('单据已拒绝')
  // A rejected order can still be approved, but an approved one can't be rejected any more. The
  // order of these calls shows both.
  decide(1)
  expect(() => decide(2)).toThrow('单据已审核')
  expect(stands()).toEqual([1, 0, 0, -20, 20])

  const first = turn(offerId, 4, 12)
  // 4 pieces cost 12 and are covered by 12 of the deposit. The debt goes from -20 to -8, and the
  // account stays at 20 because no new money came.
  expect(stands()).toEqual([1, 1, 12, -8, 20])
  // After the first bill 10 - 4 = 6 pieces and 20 - 12 = 8 of the deposit are left, so 7 pieces
  // are refused, and so is a deposit of 9. In the third try 2 pieces cost 6 and 7 is taken from
  // the deposit, which leaves 1 over, while 2 would be paid back.
  expect(() => turn(offerId, 7, 0)).toThrow('矿泉水：超出未转数量，剩6')
  expect(() => turn(offerId, 6, 9)).toThrow('超出剩余定金，剩8')
  expect(() => turn(offerId, 2, 7, { receiveAmt: -2 })).toThrow('退还金额不能大于剩余定金')
  expect(() => ask('SaleOffer/Update', order({ offerId }))).toThrow('单据已审核')
  // The last 6 pieces cost 18: 8 from the deposit and 10 in new money. The debt ends at 0 and the
  // account at 30, the full price of the order.
  const second = turn(offerId, 6, 8, { receiveAmt: 10 })
  expect(stands()).toEqual([1, 2, 20, 0, 30])
  expect(detail(offerId).sysSaleOfferDetailList).toMatchObject([{ offerCount: 10, turnSaleCount: 10 }])
  expect(() => ask('SaleOffer/WriteBack', { offerIds: offerId })).toThrow('已全部转销售')

  // Making the second sale void takes its 10 out of the account and gives the order back its 6
  // pieces and 8 of deposit. The order is then only partly turned and can itself be made void.
  ask('Sale/WriteBack', { saleIds: second })
  expect(stands()).toEqual([1, 1, 12, -8, 20])
  expect(ask('SaleOffer/WriteBack', { offerIds: offerId })).toEqual([{ errorMsg: '作废成功' }])
  // Only the unused 8 is paid back, so the account falls from 20 to 12. The 12 that the first sale
  // used still pays for that sale.
  expect(stands()).toEqual([1, 1, 12, 0, 12])
  expect(checkBooks(db)).toEqual([])
  expect(() => turn(offerId, 1, 0)).toThrow('已作废')
  ask('Sale/WriteBack', { saleIds: first })
  // With its order void, the first sale has no open deposit to return its 12 to. The money leaves
  // the account instead, and both sums end at 0.
  expect(stands()).toEqual([1, 0, 0, 0, 0])
  expect(checkBooks(db)).toEqual([])
})

test('goods ordered from a supplier arrive in parts, and he owes what is left of the deposit', () => {
  const { db, ask, order, productId, piece, warehouseId, accountId, figures } = shopWithOrders()
  const supplierId = ask<string>('Supplier/Save', {
    supplierName: '厂家',
    classId: ask('SupplierClass/RootQuery').classId,
  })
  // The order's lines are the same for both directions. Only the name of the list differs, so it
  // is taken out and sent again under the supplier's name for it.
  const { sysSaleOfferDetailList: sysBuyOfferDetailList, ...sent } = order({ supplierId })
  const offerId = ask<string>('BuyOffer/Save', { ...sent, sysBuyOfferDetailList })
  ask('BuyOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  const [{ detailId }] = ask('BuyOffer/Detail', { offerId }).sysBuyOfferDetailList
  const arrives = (buyCount: number, depositAmt: number) =>
    ask<string>('Buy/Save', {
      offerId,
      supplierId,
      warehouseId,
      accountId,
      inStatus: 1,
      depositAmt,
      sysBuyDetailList: [
        { productId, skuId: 'water', productUnitId: piece, offerDetailId: detailId, buyCount, buyPrice: 3 },
      ],
    })
  const owed = () => ask('Supplier/PageQuery').list[0].totalAmt
  // The signs of the account are turned round against a sale: the deposit of 20 has left it, and
  // -20 owed to the supplier means that he owes it to us.
  expect([owed(), figures().account]).toEqual([-20, -20])
  arrives(4, 12)
  // 4 pieces at 3 use up 12 of the deposit, so he still owes 8. The account doesn't move.
  expect([owed(), figures().account, figures().stock]).toEqual([-8, -20, 34])
  ask('BuyOffer/WriteBack', { offerIds: offerId })
  // The void order brings the unused 8 back: the account goes from -20 to -12. The order keeps its
  // state and its used 12, because the goods that arrived stay.
  expect([owed(), figures().account]).toEqual([0, -12])
  expect(ask('BuyOffer/Detail', { offerId })).toMatchObject({ offerStatus: 1, usedDepositAmt: 12 })
  expect(checkBooks(db)).toEqual([])
})

test('where approvers are named, an order passes from one to the next until somebody has nobody to name', () => {
  const { ask, people, order, detail } = shopWithOrders()
  const [a, b, c] = people
  ask('AppParam/Save', { paramCode: 'setExamine', paramValue: '1,0,0' })
  // The chain is A to B to C. C has nobody after him, which is what lets his approval be the final
  // one.
  ask('UserAudit/Save', { chooseUserId: a!.userId, auditUserId: b!.userId })
  ask('UserAudit/Save', { chooseUserId: b!.userId, auditUserId: c!.userId })
  expect(() => a!.ask('SaleOffer/Save', order())).toThrow('请选择下一级审核人')
  // Naming somebody is not enough: C is not A's approver, so he is refused just like an empty
  // choice.
  expect(() => a!.ask('SaleOffer/Save', order({ auditUserId: c!.userId }))).toThrow('请选择下一级审核人')
  const offerId = a!.ask<string>('SaleOffer/Save', order({ auditUserId: b!.userId }))
  const decide = (by: typeof a, auditStatus: number, fields = {}) =>
    by!.ask('SaleOffer/Audit', { offerIds: offerId, auditStatus, ...fields })
  // The list and the counter are asked together, since both must agree on whose desk the order
  // lies.
  const waiting = (person: typeof a) => [
    person!.ask('SaleOffer/PageQuery', { auditStatus: 0 }).total,
    person!.ask('Data/TodoCount', { busiUserId: person!.userId })[0].count,
  ]

  // A counts the order as its handler and B as its approver. C must not see it before B has passed
  // it on.
  expect([waiting(a), waiting(b), waiting(c)]).toEqual([
    [1, 1],
    [1, 1],
    [0, 0],
  ])
  // A sees his order but may not decide on it, for C it doesn't exist yet, and B can't approve
  // without naming the next one.
  expect(() => decide(a, 1)).toThrow('请由指定的审核人审核')
  expect(() => decide(c, 1)).toThrow('不存在')
  expect(() => decide(b, 1)).toThrow('请选择下一审核人')
  decide(b, 1, { nextAuditUserId: c!.userId })
  // B's approval only moves the order on: auditStatus stays 0 and the approver changes to C.
  expect(detail(offerId)).toMatchObject({ auditStatus: 0, auditUserId: c!.userId })
  expect([waiting(b), waiting(c)]).toEqual([
    [0, 0],
    [1, 1],
  ])
  // It no longer waits for B, but he can still open what he has passed on.
  expect(b!.ask('SaleOffer/Detail', { offerId }).offerId).toBe(offerId)

  // Rejected, it goes back to its handler. Sent again as it was, it waits for the first approver anew.
  const change = order({ offerId, auditUserId: b!.userId })
  // Two rounds, because a second rejection must work like the first. Each leaves the order with C
  // again, so the approval after the loop is his.
  for (const auditDesc of ['单价不对', '还是不对']) {
    decide(c, 2, { auditDesc })
    expect(() => decide(c, 1)).toThrow('单据已拒绝')
    expect(() => b!.ask('SaleOffer/Update', change)).toThrow('请由经手人编辑')
    a!.ask('SaleOffer/Update', change)
    expect(detail(offerId)).toMatchObject({ auditStatus: 0, auditUserId: b!.userId })
    decide(b, 1, { nextAuditUserId: c!.userId })
  }
  decide(c, 1)
  expect(detail(offerId).auditStatus).toBe(1)
  // Each pair is an approver and his decision, 1 for approved and 2 for rejected. B's first
  // approval, two rounds of C2 and B1, and C's last approval make six records: sending the order
  // again erases none.
  expect(ask('AuditRecord/PageQuery', { busiId: offerId }).list).toMatchObject(
    ['B1', 'C2', 'B1', 'C2', 'B1', 'C1'].map(([auditUserName, auditStatus]) => ({
      auditUserName,
      auditStatus: Number(auditStatus),
    })),
  )
  expect(() => a!.ask('SaleOffer/Update', change)).toThrow('单据已审核')

  // Whom nobody can ask any more leaves it to everyone with the right, too.
  const left = a!.ask<string>('SaleOffer/Save', order({ auditUserId: b!.userId }))
  ask('User/Lock', { userId: b!.userId })
  // Locking B clears him from the waiting order; otherwise it would hang on somebody who can't log
  // in.
  expect(detail(left).auditUserId).toBe(null)
  ask('SaleOffer/Audit', { offerIds: left, auditStatus: 1 })
  expect(detail(left).auditStatus).toBe(1)

  // Whoever has nobody to name leaves the decision to everyone with the right.
  const free = c!.ask<string>('SaleOffer/Save', order())
  ask('SaleOffer/Audit', { offerIds: free, auditStatus: 1 })
  expect(detail(free).auditStatus).toBe(1)
})

test('a changed order is the same one with new amounts, and keeps its pictures', () => {
  const { db, ask, order, detail, figures } = shopWithOrders()
  const picture = (annexName: string) => ({ annexName, relativePath: `karvo/a/2026/05/01/${annexName}` })
  // 10 pieces at 3 come to 30, so a deposit of 31 is more than the whole order.
  expect(() => ask('SaleOffer/Save', order({ depositAmt: 31 }))).toThrow('定金不能大于单据金额')
  const offerId = ask<string>('SaleOffer/Save', order({ annexList: [picture('1.jpg')], sendName: '王' }))
  const { offerCode } = detail(offerId)
  const change = { offerId, offerCode, depositAmt: 6, sendName: '', annexList: [picture('2.jpg')] }
  expect(ask('SaleOffer/Update', order(change, 5))).toBe(offerId)
  // The new deposit of 6 takes the place of the old 20 and is not added to it: the account holds
  // 6, not 26.
  expect(figures()).toMatchObject({ debt: -6, account: 6 })
  // An emptied text is stored as null. Pictures behave otherwise: the change sent only the second
  // one, and the first is still there.
  expect(detail(offerId)).toMatchObject({
    offerCode,
    handleAmt: 15,
    productCount: 5,
    sendName: null,
    sysAnnexList: [{ annexName: '1.jpg' }, { annexName: '2.jpg' }],
  })
  expect(checkBooks(db)).toEqual([])
})

test('discount and fee of an order are not taken over twice, by two phones at once', () => {
  const { ask, order, detail, turn } = shopWithOrders()
  // 30 for the goods, plus a fee of 6, less a discount of 3, makes 33.
  const offerId = ask<string>(
    'SaleOffer/Save',
    order({ otherFee: 6, discountAmt: 3, handleAmt: 33, depositAmt: 0 }),
  )
  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  // Both phones send along how much discount and fee they saw as used. The first sale changes
  // those figures, so the second request no longer fits and is refused. Once that sale is void the
  // figures are as they were read, and the same request passes.
  const { usedDiscountAmt, usedOtherFee } = detail(offerId)
  const read = { usedDiscountAmt, usedOtherFee }
  const saleId = turn(offerId, 4, 0, { otherFee: 6, discountAmt: 3, ...read })
  expect(() => turn(offerId, 4, 0, { otherFee: 6, discountAmt: 3, ...read })).toThrow('请核对优惠和其他费用')
  ask('Sale/WriteBack', { saleIds: saleId })
  turn(offerId, 4, 0, { otherFee: 6, discountAmt: 3, ...read })
})

test('what is left of a deposit is paid back with the last bill', () => {
  const { db, ask, order, detail, turn, figures } = shopWithOrders()
  const offerId = ask<string>('SaleOffer/Save', order({ depositAmt: 30 }))
  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  // The rest would be his for ever, while his bills stay open.
  expect(() => turn(offerId, 10, 12)).toThrow('这是最后一单，请扣完剩余定金30')
  // 8 pieces cost 24 and the whole deposit of 30 is used, so the bill comes to -6 and that is paid
  // out. The account keeps 24, and nothing is owed.
  const saleId = turn(offerId, 8, 30, { handleAmt: -6, receiveAmt: -6 })
  expect(figures()).toMatchObject({ debt: 0, account: 24 })
  expect(detail(offerId)).toMatchObject({ usedDepositAmt: 30 })
  ask('Sale/WriteBack', { saleIds: saleId })
  // The void sale takes its payout back as well: the full 30 is in the account and open to the
  // customer again.
  expect(figures()).toMatchObject({ debt: -30, account: 30 })
  expect(checkBooks(db)).toEqual([])
})

test('a deposit stays on the day on which it was received, and the order with its handler, whoever edits it', () => {
  const { db, ask, people, order, detail, turn, figures } = shopWithOrders()
  const [a, b] = people
  const offerId = a!.ask<string>('SaleOffer/Save', order({ offerDate: '2026-11-03 09:00:00' }))
  // The entries are turned round so that the earliest day comes first, as the expectations are
  // written.
  const flow = () =>
    ask('CapitalFlow/PageQuery')
      .list.map((entry: { busiDate: string; inComeAmt: number }) => [
        entry.busiDate.slice(0, 10),
        entry.inComeAmt,
      ])
      .reverse()
  db.update('User', { pricePerm: '000001000' }, { userId: b!.userId })
  const edit = (fields: object) => b!.ask('SaleOffer/Update', { ...order(), offerId, ...fields })
  edit({ offerDate: '2026-12-24 10:00:00', remark: '送后门' })
  // The order takes the new date, but B doesn't become its handler, and the 20 stays on the day it
  // came in.
  expect(detail(offerId)).toMatchObject({ busiUserId: a!.userId, offerDate: '2026-12-24T10:00:00' })
  expect(flow()).toEqual([['2026-11-03', 20]])

  // What comes later counts from then on, and a slip that is put right on the same day leaves no trace.
  for (const depositAmt of [25, 30]) edit({ offerDate: '2026-12-24 10:00:00', depositAmt })
  expect(flow()).toEqual([
    ['2026-11-03', 20],
    ['2026-12-24', 10],
  ])
  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  turn(offerId, 5, 15)
  ask('SaleOffer/WriteBack', { offerIds: offerId })
  // Half the order uses 15 of the 30, and the void order pays the other 15 back.
  expect(figures()).toMatchObject({ debt: 0, account: 15 })
  expect(checkBooks(db)).toEqual([])
})

test('money of an order whose account was deleted since goes to another one', () => {
  const { db, ask, order, turn, accountId: cash } = shopWithOrders()
  ask('Account/Save', { accountCode: '2', accountName: '旧收款码' })
  const accountId = db.value<string>(sql`SELECT accountId FROM Account WHERE accountCode = '2'`)
  const offerId = ask<string>('SaleOffer/Save', order({ accountId }))
  // Moves the deposit to the cash account, so that the old one stands at 0 when it is deleted.
  ask('AccountTrans/Save', { sourceAccount: accountId, destAccount: cash, transAmt: 20 })
  ask('Account/Update', { accountId, isDel: 1 })
  const edit = (fields: object) => ask('SaleOffer/Update', { ...order({ accountId }), offerId, ...fields })
  // An edit that moves no money is let through with the deleted account. Raising the deposit needs
  // an account that still exists.
  edit({ remark: '送后门' })
  expect(() => edit({ depositAmt: 25 })).toThrow('结算账户已删除，请重新选择')
  edit({ depositAmt: 25, accountId: cash })
  const lies = (id: string) =>
    db.value<number>(sql`SELECT sum(amt) / 1e4 FROM MoneyMove WHERE accountId = ${id} AND isWriteBack = 0`)
  // The old account had 20 in and 20 out. Cash got that 20 and only the 5 by which the deposit
  // rose.
  expect([lies(accountId), lies(cash)]).toEqual([0, 25])
  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  expect(() => turn(offerId, 10, 25, { accountId, receiveAmt: 5 })).toThrow('结算账户已删除，请重新选择')
  turn(offerId, 10, 25, { receiveAmt: 5 })
  expect(checkBooks(db)).toEqual([])
})

test.each(['SaleOffer', 'BuyOffer'])(
  '%s: who sees and changes no prices keeps all that was agreed, though a box holds another number by now',
  name => {
    const { db, ask, people, order, productId, box } = shopWithOrders()
    const { userId, ask: seller } = people[0]!
    const classId = ask('SupplierClass/RootQuery').classId
    const supplierId = ask<string>('Supplier/Save', { supplierName: '厂家', classId })
    const line = { productId, skuId: 'water', productUnitId: box, offerCount: 5, offerPrice: 100 }
    // 5 boxes at 100 make the 500 of the order, and the gift adds nothing.
    const lines = [line, { ...line, offerCount: 1, offerPrice: 0, giftFlag: 1 }]
    const offerId = ask<string>(
      `${name}/Save`,
      order({ supplierId, handleAmt: 500, [`sys${name}DetailList`]: lines, sendName: '王' }),
    )
    // The order was saved while a box held 12 pieces. The new ratio must not reach it, which the
    // 12 expected at the end proves.
    ask('Product/Update', { productId, unitList: [{ unitId: box, ratio: 24 }] })
    const menuList = ['10001', '30001'].map(menuId => ({ menuId, menuValue: '1010000000' }))
    ask('RoleMenu/Save', { roleId: ask('Role/PageQuery').list[0].roleId, menuList })
    db.update('User', { pricePerm: '111111011' }, { userId })

    const books = () =>
      ['Doc', 'DocLine', 'MoneyMove', 'PartnerMove'].map(table =>
        db.all(sql`SELECT * FROM ${raw(table)} WHERE docId = ${offerId}`),
      )
    // Whole rows of the four tables are compared, so that saving unchanged what the seller was
    // shown must leave even hidden prices and amounts untouched.
    const before = books()
    const saved = seller(`${name}/Detail`, { offerId })
    seller(`${name}/Update`, saved)
    expect(books()).toEqual(before)

    // Only the ids are kept, so the lines sent below lack whatever they don't name, and the server
    // has to fill it in from the order.
    const [boxes, gift] = saved[`sys${name}DetailList`].map(({ detailId }: { detailId: string }) => ({
      detailId,
    }))
    const update = (fields: object, ...list: object[]) =>
      seller(`${name}/Update`, { offerId, [`sys${name}DetailList`]: list, ...fields })
    expect(() => update({}, boxes, { ...gift, offerCount: 2 })).toThrow('无修改价格权限')
    // A null price or deposit means that the seller doesn't know it, not that it is 0. 6 boxes at
    // the kept price of 100 give 600, and the deposit stays 20.
    update({ remark: '送后门', depositAmt: null }, { ...boxes, offerCount: 6, offerPrice: null }, gift)
    expect(ask(`${name}/Detail`, { offerId })).toMatchObject({
      remark: '送后门',
      sendName: '王',
      handleAmt: 600,
      depositAmt: 20,
      [`sys${name}DetailList`]: [
        { offerCount: 6, offerPrice: 100, ratio: 12 },
        { offerCount: 1, offerPrice: 0, giftFlag: 1 },
      ],
    })
  },
)

test('goods that an open order names are not deleted', () => {
  const { db, ask, order, piece } = shopWithOrders()
  // A product of its own, which nothing but the order uses. Once the order is void, the deletion
  // must go through.
  ask('Product/Save', {
    productCode: 'SP2',
    productName: '汽水',
    classId: db.value(sql`SELECT classId FROM ClassNode WHERE tree = 'Product'`),
    unitList: [{ unitId: piece, isMain: 1, ratio: 1, salePrice: 3 }],
    skuList: [{ skuId: 'soda', upStatus: 1 }],
  })
  const [{ productId }] = ask('Product/PageQuery', { searchKey: '汽水' }).list
  const line = { productId, skuId: 'soda', productUnitId: piece, offerCount: 10, offerPrice: 3 }
  const offerIds = ask<string>('SaleOffer/Save', order({ sysSaleOfferDetailList: [line] }))
  expect(() => ask('Product/Remove', { productId })).toThrow('该商品还有订单未完成，不可删除')
  ask('SaleOffer/WriteBack', { offerIds })
  ask('Product/Remove', { productId })
})

test('who looks at his customer finds what a colleague has sold to him out of his order, too', () => {
  const { ask, people, order, turn, sell, line, customId } = shopWithOrders()
  const [writer, other] = people
  const offerId = writer!.ask<string>('SaleOffer/Save', order())
  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  const saleId = turn(offerId, 4, 12)
  sell([line(1, 3)])
  const found = ({ ask }: typeof writer & object, asks = {}) =>
    ask('Sale/PageQuery', asks).list.map((sale: { saleId: string }) => sale.saleId)
  // The administrator made both sales. The writer finds the one from his order only when he asks
  // for that customer; his plain list stays empty, and the other sale stays hidden. A colleague
  // without a part in the order finds neither.
  expect([found(writer!, { customId }), found(writer!), found(other!, { customId })]).toEqual([
    [saleId],
    [],
    [],
  ])
  // The sale is shown to him, but the totals leave its amount out.
  expect(writer!.ask('Sale/PageQueryTotal', { customId })).toMatchObject({ handleAmt: 0 })
})

test('an order stays at wholesale or retail when it is changed; of one of before nobody knows', () => {
  const { db, ask, order, detail } = shopWithOrders()
  const offerId = ask<string>('SaleOffer/Save', order({ saleType: 1 }))
  const changes = (fields: object) => {
    ask('SaleOffer/Update', { offerId, ...fields })
    return detail(offerId)
  }
  expect(changes({ remark: '送后门' })).toMatchObject({ saleType: 1, remark: '送后门' })
  expect(changes({ saleType: 0 }).saleType).toBe(0)
  // saleType is kept in the subType of the record. Emptying it makes an order that never stored
  // the choice, and an edit must leave that null and not guess a value.
  db.update('Doc', { subType: null }, { docId: offerId })
  expect(changes({ remark: '' }).saleType).toBe(null)
})

test('nobody approves or writes over what a colleague has changed since he opened it', () => {
  const { db, ask, order, detail } = shopWithOrders()
  const offerId = ask<string>('SaleOffer/Save', order())
  // sentTime marks the state that somebody opened. It is set back to a fixed past moment so that
  // the next change is sure to give another one, however fast the test runs.
  db.update('Doc', { sentTime: '2026-05-01T08:00:00' }, { docId: offerId })
  const { sentTime } = detail(offerId)
  ask('SaleOffer/Update', order({ offerId, sentTime }, 50))
  const late = order({ offerId, sentTime, remark: '送后门' })
  const approval = { offerIds: offerId, auditStatus: 1, sentTime }
  expect(() => ask('SaleOffer/Update', late)).toThrow('已被他人修改')
  expect(() => ask('SaleOffer/Audit', approval)).toThrow('已被他人修改')
  // His own form has changed it, though he heard no answer.
  const form = { offerId, sentTime: detail(offerId).sentTime, formId: 'a' }
  ask('SaleOffer/Update', order({ ...form, remark: '送后门' }, 50))
  db.update('Doc', { sentTime: '2026-05-01T09:00:00' }, { docId: offerId })
  ask('SaleOffer/Update', order({ ...form, remark: '' }, 50))
  expect(detail(offerId).remark).toBe('')
  ask('SaleOffer/Audit', { ...approval, sentTime: detail(offerId).sentTime })
  expect(detail(offerId)).toMatchObject({ auditStatus: 1, productCount: 50 })
})

test('who heard no answer is told again that it is done, unless others have undone or changed it since', () => {
  const { db, folder, userId, ask, order, detail } = shopWithOrders()
  const { token } = openSession(db, userId)
  const makeVoid = (offerIds: string) => ask('SaleOffer/WriteBack', { offerIds })
  const approve = (offerIds: string) => ask('SaleOffer/Audit', { offerIds, auditStatus: 1 })
  const edit = (offerId: string) => ask('SaleOffer/Update', order({ offerId }, 50))
  // Each case is a request, the change that somebody makes after it, and the refusal that the
  // repeated request must then get.
  const cases: [path: string, says: object, change: (offerId: string) => unknown, text: string][] = [
    ['SaleOffer/Update', order({ remark: '送后门' }), makeVoid, '单据已作废'],
    ['SaleOffer/Audit', { auditStatus: 1 }, makeVoid, '单据已作废'],
    ['SaleOffer/Audit', { auditStatus: 2 }, approve, '单据已审核'],
    ['SaleOffer/Audit', { auditStatus: 2 }, edit, '单据已被他人修改'],
  ]
  for (const [path, says, change, text] of cases) {
    const offerId = ask<string>('SaleOffer/Save', order())
    db.update('Doc', { sentTime: '2026-05-01T08:00:00' }, { docId: offerId })
    const sent = { offerId, sentTime: detail(offerId).sentTime, tryId: text, ...says }
    const press = () => answer(db, folder, path, token, sent)
    // The second press repeats the first with the same tryId and must not throw, though the order
    // has already changed. Only after somebody else's change does the third one fail.
    press()
    press()
    change(offerId)
    expect(press, text).toThrow(text)
  }
})

test('goods and deposit of an order are used up through that order alone, and in its own store', () => {
  const { db, ask, order, detail, turn, line, sell } = shopWithOrders()
  const [offerId, other] = [order(), order()].map(sent => ask<string>('SaleOffer/Save', sent))
  for (const offerIds of [offerId, other]) ask('SaleOffer/Audit', { offerIds, auditStatus: 1 })
  const { detailId } = detail(other!).sysSaleOfferDetailList[0]
  const turned = [line(1, 3, { offerDetailId: detailId })]
  // The line belongs to the other order. Without an order it is refused, and under the wrong order
  // too.
  expect(() => sell(turned)).toThrow('没有预订单')
  expect(() => sell(turned, { offerId })).toThrow('订单中没有此商品')
  db.run(
    sql`INSERT INTO Branch (branchId, companyId, branchCode, branchName) SELECT 'far', companyId, '02', '分店'
      FROM Company`,
  )
  // Puts the order into another store while the user stays in his own, so both turning it and
  // making it void are refused.
  db.update('Doc', { branchId: 'far' }, { docId: offerId! })
  expect(() => turn(offerId!, 1, 0)).toThrow('不支持跨店')
  expect(() => ask('SaleOffer/WriteBack', { offerIds: offerId })).toThrow('不支持跨店')
})

test('the lists that the home tab opens hold as many orders as it counts', () => {
  const { ask, order, turn } = shopWithOrders()
  // The first order stays undecided and needs no name: it is the one that the approval counter
  // finds.
  const [, rejected, approved, partly, whole] = [0, 2, 1, 1, 1].map(auditStatus => {
    const offerIds = ask<string>('SaleOffer/Save', order())
    if (auditStatus) ask('SaleOffer/Audit', { offerIds, auditStatus })
    return offerIds
  })
  turn(partly!, 4, 0)
  turn(whole!, 10, 20)
  const listed = (filter: object) =>
    ask('SaleOffer/PageQuery', { isWriteBack: 0, ...filter }).list.map(
      (row: { offerId: string }) => row.offerId,
    )
  // As a filter, 3 takes in orders not turned at all and those turned in part, though the orders
  // themselves carry 0 and 1.
  expect(listed({ auditStatus: 1, offerStatus: 3 }).sort()).toEqual([approved, partly].sort())
  expect(listed({ auditStatus: 1, offerStatus: 2 })).toEqual([whole])
  expect(listed({ auditStatus: 2 })).toEqual([rejected])
  // The empty objects accept any entry but hold its place, so the two counters are checked by
  // position as well. The 2 are the approved order and the partly turned one.
  expect(ask('Data/TodoCount')).toMatchObject([
    { typeCode: 'saleOfferAuditCount', count: 1 },
    {},
    {},
    {},
    { typeCode: 'saleOfferNoTurnCount', count: 2 },
    {},
  ])
})
