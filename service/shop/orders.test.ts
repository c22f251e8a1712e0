import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { checkBooks } from '../books.ts'
import { sql } from '../sql.ts'

/** A shop that sells online, where somebody has ordered five boxes and is given a bottle. */
function onlineShop() {
  const company = shop()
  const { ask, customId, productId, piece, box, line, sell } = company
  const storeId = ask<string>('StoreInfo/Save', { storeName: '网店', storePhone: '1', storeAddress: '1' })
  const shopper = ask<string>('StoreStoreUser/Save', {
    storeId,
    userNickName: '小雨',
    userPhone: '13700000000',
  })
  const bind = (isDel = 0, userId = shopper, custom = customId) =>
    ask('StoreUserCustom/SaveOrUpdate', { userId, customId: custom, isDel })
  const ordered = (productUnitId: string | undefined, orderCount: number, orderPrice: number) => ({
    productId,
    skuId: 'water',
    productUnitId,
    orderCount,
    orderPrice,
    orderAmt: orderCount * orderPrice,
  })
  const place = (fields = {}) =>
    ask<string>('StoreOrder/Save', {
      userId: shopper,
      payType: 1,
      storeOrderDetailList: [ordered(piece, 5, 3), ordered(piece, 1, 0)],
      ...fields,
    })
  const detail = (orderId: string) => ask('StoreOrder/Detail', { orderId })
  const move = (orderId: string, orderStatus: number) =>
    ask('StoreOrder/UpdateOrderStatus', { orderId, orderStatus })
  /** So many of the bottles that are paid for, as a sale. */
  const turn = (orderId: string, count: number, fields = {}) => {
    const { detailId } = detail(orderId).storeOrderDetailList[0]
    return sell([line(count, 3, { orderDetailId: detailId })], { orderId, receiveAmt: 0, ...fields })
  }
  const found = (asks: object) =>
    ask('StoreOrder/PageQuery', asks).list.map(({ orderId }: { orderId: string }) => orderId)
  return { ...company, storeId, shopper, box, bind, place, detail, move, turn, found }
}

test('an accepted order is delivered by sales until nothing is open; a void one opens its goods again', () => {
  const { db, ask, bind, place, detail, move, turn, found, figures } = onlineShop()
  bind()
  const orderId = place()
  expect(detail(orderId)).toMatchObject({ orderStatus: 0, turnSaleStatus: 0, saleAmt: 15, productCount: 6 })
  expect(detail(orderId).storeOrderDetailList).toMatchObject([{ giftFlag: 0 }, { giftFlag: 1 }])
  expect(() => turn(orderId, 1)).toThrow('订单未接单')
  move(orderId, 2)
  move(orderId, 2)

  const before = figures()
  const first = turn(orderId, 2)
  expect(detail(orderId)).toMatchObject({ orderStatus: 3, turnSaleStatus: 1 })
  expect(() => turn(orderId, 4)).toThrow('矿泉水：超出未转数量')
  expect(ask('Sale/Detail', { saleId: first })).toMatchObject({ orderId, offerId: null, handleAmt: 6 })
  turn(orderId, 3)
  expect(figures()).toMatchObject({ stock: before.stock - 5, debt: before.debt + 15 })

  move(orderId, 4)
  expect(() => turn(orderId, 1)).toThrow('订单已完成')
  expect([found({ orderStatus: 4, turnSaleStatus: 3 }), found({ orderStatus: 3 })]).toEqual([[orderId], []])
  ask('Sale/WriteBack', { saleIds: first })
  expect(detail(orderId)).toMatchObject({ orderStatus: 3, turnSaleStatus: 1 })
  turn(orderId, 2)
  expect(checkBooks(db)).toEqual([])
})

test('nobody works on an order whose customer is not known, or whose payment has not come', () => {
  const { ask, bind, place, detail, move, turn, customId } = onlineShop()
  const orderCode = 'W1'
  const orderId = place({ payType: 3, orderCode })
  expect(() => move(orderId, 2)).toThrow('未绑定线下客户')
  bind()
  expect(() => move(orderId, 2)).toThrow('待支付订单')
  expect(place({ payType: 3, orderCode, payOrderStatus: 'PAID' })).toBe(orderId)
  move(orderId, 2)
  bind(1)
  expect(() => turn(orderId, 1)).toThrow('未绑定线下客户')
  const { classId } = ask('Custom/Detail', { customId })
  const other = ask<string>('Custom/Save', { customName: '别人', classId })
  bind()
  expect(() => turn(orderId, 1, { customId: other })).toThrow('客户与订单的微信用户不一致')
  turn(orderId, 1)
  expect(detail(orderId).storeUserCustomExtendList).toMatchObject([{ customId }])
})

test('a bill out of an order is for its goods alone: what the shop took off or added was settled there', () => {
  const { ask, bind, place, move, turn } = onlineShop()
  bind()
  const orderId = place({ discountAmt: 2, otherFee: 8 })
  move(orderId, 2)
  const saleId = turn(orderId, 5, { discountAmt: 2, otherFee: 8, handleAmt: 15 })
  expect(ask('Sale/Detail', { saleId })).toMatchObject({ handleAmt: 15, discountAmt: 0, otherFee: 0 })
})

test('what goods cost in the online shop is nobody’s last price in the store, wholesale or retail', () => {
  const { ask, bind, place, move, turn, sell, line, customId: walkIn, piece } = onlineShop()
  const { classId } = ask('Custom/Detail', { customId: walkIn })
  const customId = ask<string>('Custom/Save', { customName: '小雨', classId })
  bind(0, undefined, customId)
  const goods = { customId, skuIdUnitIdConditionList: [{ skuId: 'water', unitId: piece }] }
  sell([line(1, 5)], { customId, saleDate: '2026-05-01T09:00:00', saleType: 1 })
  const orderId = place()
  move(orderId, 2)
  turn(orderId, 2, { customId })
  expect(ask('CustomSkuprice/List', goods)).toMatchObject([{ lastSalePrice: 5 }])
  expect(ask('Custom/Detail', { customId })).toMatchObject({ lastSaleType: 1 })
})

test('an order that was paid online pays for what is delivered, at its own prices: other ones make a debt or a credit', () => {
  const { db, ask, bind, place, detail, move, sell, line, customId } = onlineShop()
  const { classId } = ask('Custom/Detail', { customId })
  const shopper = ask<string>('Custom/Save', { customName: '小雨', classId })
  bind(0, undefined, shopper)
  const orderId = place({ payType: 3, payOrderStatus: 'PAID' })
  move(orderId, 2)
  const { detailId } = detail(orderId).storeOrderDetailList[0]
  const delivers = (count: number, price: number) => {
    const lines = [line(count, price, { orderDetailId: detailId })]
    return sell(lines, { orderId, customId: shopper, receiveAmt: count * price })
  }
  const paid = (saleId: string) => ask('Sale/Detail', { saleId }).receiveAmt
  const owes = () => ask('Custom/Detail', { customId: shopper }).totalAmt
  // Five bottles at 3 yuan were paid for.
  const dearer = delivers(2, 5)
  expect([paid(dearer), owes()]).toEqual([6, 4])
  expect([paid(delivers(3, 2)), owes()]).toEqual([9, 1])
  ask('Sale/WriteBack', { saleIds: dearer })
  expect([paid(delivers(2, 3)), owes()]).toEqual([6, -3])
  expect(checkBooks(db)).toEqual([])
})

test('who has paid online owes no cent, however his taxed goods are delivered', () => {
  const { ask, bind, place, detail, move, sell, line, customId, piece } = onlineShop()
  bind()
  const taxed = { taxRate: 13 }
  const orderId = place({
    payType: 3,
    payOrderStatus: 'PAID',
    storeOrderDetailList: [
      { skuId: 'water', productUnitId: piece, orderCount: 2, orderPrice: 7.42, ...taxed },
      { skuId: 'water', productUnitId: piece, orderCount: 0.2, orderPrice: 7.14, ...taxed },
    ],
  })
  move(orderId, 2)
  const [bottles, weighed] = detail(orderId).storeOrderDetailList
  for (const [{ detailId, orderPrice }, count] of [
    [bottles, 1],
    [weighed, 0.1],
    [weighed, 0.1],
  ]) {
    const sold = line(count, orderPrice, { ...taxed, saleAmt: null, orderDetailId: detailId })
    const { openAmt, receiveAmt } = ask('Sale/Detail', { saleId: sell([sold], { orderId }) })
    expect([openAmt, receiveAmt > 0]).toEqual([0, true])
  }
  expect(ask('Custom/Detail', { customId }).totalAmt).toBe(0)
})

test('staff accept and deliver; what is given up, as a whole or in part, is for the main account', () => {
  const { ask, as, bind, place, turn, db } = onlineShop()
  bind()
  ask('Role/Save', { roleName: '网店' })
  const { roleId } = ask('Role/PageQuery').list[0]
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '01000', menuValue: '1000000000' }] })
  ask('User/Save', {
    type: 2,
    userName: '店员',
    loginName: '13500000000',
    loginPassword: 'secret',
    roleIds: roleId,
  })
  const staff = as(db.value<string>(sql`SELECT userId FROM User WHERE userName = '店员'`))
  const move = (orderId: string, orderStatus: number) =>
    staff('StoreOrder/UpdateOrderStatus', { orderId, orderStatus })

  const orderId = place()
  expect(() => move(orderId, 1)).toThrow('无此操作权限')
  move(orderId, 2)
  expect(() => move(orderId, 4)).toThrow('无此操作权限')
  turn(orderId, 4)
  // They find what they sell, though sales are not theirs to write otherwise.
  expect(staff('Sale/PageQuery').total).toBe(0)
  expect(() => staff('Sale/Save')).toThrow('无此操作权限')
  expect(() => move(orderId, 4)).toThrow('无此操作权限')
  expect(() => move(orderId, 1)).toThrow('订单状态已改变')
})

test('a shopper buys for the customers that he is bound to, the first one first; without a phone for none', () => {
  const { ask, bind, storeId, shopper, customId } = onlineShop()
  const customs = (isBindCustom: number, phone = '') =>
    ask('StoreStoreUser/PageQueryForUser', { storeId, isBindCustom, phone }).list.map(
      (row: { customList: { customId: string }[] | null }) =>
        row.customList?.map(custom => custom.customId) ?? null,
    )
  const silent = ask<string>('StoreStoreUser/Save', { storeId })
  expect(() => bind(0, silent)).toThrow('用户未授权小程序')
  const { classId } = ask('Custom/Detail', { customId })
  const other = ask<string>('Custom/Save', { customName: '分店', classId })
  for (const custom of [other, customId, other]) bind(0, shopper, custom)
  expect([customs(0), customs(1), customs(1, '137'), customs(1, '999')]).toEqual([
    [null],
    [[other, customId]],
    [[other, customId]],
    [],
  ])
  bind(1, shopper, other)
  expect(customs(1)).toEqual([[customId]])
  bind(1)
  expect(customs(0)).toEqual([null, null])
})
