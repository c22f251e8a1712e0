/*
 * Plays out how customers' points rise with sales, fall with returns and exchanges, and follow the
 * class of the goods. Each test opens its own club(): a shop with one new customer and helpers
 * bound to him. The steps of a test build on each other, so their order matters: a balance
 * expected late holds the sum of what was done before it. The last number of has() is what he can
 * still spend.
 */
import { expect, test } from 'vitest'
import { shirtsFor, shop } from '../documents/testShop.ts'
import { checkBooks } from '../books.ts'

function club() {
  const at = shop()
  const { ask, line } = at
  const root = ask('ProductClass/RootQuery')
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '老会员', classId })
  const bill = { ...at.bill, customId }
  return {
    ...at,
    root,
    customId,
    // Replaces the shop's own sell, so that what a test sells goes to the club's customer.
    sell: (lines: object[]) => at.sell(lines, { customId }),
    // Points are given per unit of money, not per piece: with 2, ten pieces at 3 earn 10 × 3 × 2 =
    // 60. Null takes the class's own value away, which is not the same as 0.
    earns: (points: number | null) => ask('ProductClass/UpdateNode', { ...root, points }),
    bringsBack: (returnCount: number) => {
      // A return names its amount differently from a sale, so saleAmt is taken out of the line and
      // sent as returnAmt.
      const { saleAmt: returnAmt, ...goods } = line(returnCount, 3)
      return ask<string>('SaleReturn/Save', {
        ...bill,
        inStatus: 1,
        sysSaleReturnDetailList: [{ ...goods, returnCount, returnPrice: 3, returnAmt }],
      })
    },
    // With a busiId the same exchange can be sent twice; without one the server makes up a new id
    // for each call.
    exchanges: (subPoints: number, busiId?: string) =>
      ask('CustomPoint/SaveExchange', { customId, subPoints, remark: '雨伞', busiId }),
    has: () => {
      const { initPoints, addPoints, subPoints, totalPoints } = ask('CustomPoint/PageQuery', { customId })
        .list[0]
      // The customer's own page must tell the same total as the list, so whoever calls has()
      // checks both.
      expect(ask('Custom/Detail', { customId }).totalPoints).toBe(totalPoints)
      return [initPoints, addPoints, subPoints, totalPoints]
    },
    flow: (fields = {}) => ask('CustomPoint/PageQueryFlow', { customId, ...fields }).list,
  }
}

test('points come with goods, go with returns and exchanges, and keep the rule of their day', () => {
  const { db, ask, customId, sell, line, earns, bringsBack, exchanges, has, flow } = club()
  sell([line(1, 3)])
  expect(ask('CustomPoint/PageQuery').total).toBe(0)
  earns(2)
  ask('CustomPoint/BatchSetInitPoints', { customInitPointsArrays: [{ customId, initPoints: 10 }] })
  const saleId = sell([line(10, 3)])
  earns(0.5)
  expect(has()).toEqual([10, 60, 0, 70])
  bringsBack(2)
  // They gave 6 each when they were sold.
  expect(has()).toEqual([10, 60, 12, 58])
  // 58 are left, so 58.1 is just too much.
  expect(() => exchanges(58.1)).toThrow('不得大于结余积分')
  for (const points of [0, -5]) expect(() => exchanges(points)).toThrow('输入本次扣除积分值')
  // The reply was lost, and the user pressed again.
  exchanges(51, 'once')
  // Exchanging 51 again would exceed the 7 that are left; it passes because the same id with the
  // same content counts as done already.
  exchanges(51, 'once')
  expect(() => exchanges(7, 'once')).toThrow('已经保存过')
  expect(flow()).toMatchObject([
    { busiType: 109, busiId: 'once', busiCode: '', subPoints: 51, currentPoints: 7, remark: '雨伞' },
    { busiType: 202, subPoints: 12, currentPoints: 58 },
    { busiType: 201, busiId: saleId, addPoints: 60, currentPoints: 70 },
    { busiType: 901, busiId: null, currentPoints: 10 },
  ])
  expect(flow({ isQueryJFDH: 1 })).toHaveLength(1)

  // What was spent already cannot be taken back: the next goods make up for it.
  ask('Sale/WriteBack', { saleIds: saleId })
  // Without the sale the sum is 10 − 12 − 51 = −53, which is shown as 0.
  expect(has()[3]).toBe(0)
  expect(() => exchanges(1)).toThrow('不得大于结余积分')
  earns(10)
  sell([line(2, 3)])
  // The debt stays underneath: 2 × 3 × 10 = 60 new points bring −53 up to 7.
  expect(has()[3]).toBe(7)
  ask('CustomPoint/RemoveExchange', { busiId: 'once' })
  expect(() => ask('CustomPoint/RemoveExchange', { busiId: 'once' })).toThrow('兑换记录不存在')
  // Taking the exchange away gives its 51 back: 7 + 51 = 58.
  expect(has()).toEqual([10, 60, 12, 58])
  exchanges(51, 'once')
  expect(has()[3]).toBe(7)
  expect(checkBooks(db)).toEqual([])
})

test('nobody keeps points of goods that he has brought back, though he bought some of them when they gave none', () => {
  const { sell, line, earns, bringsBack, has } = club()
  earns(2)
  sell([line(10, 3)])
  earns(null)
  sell([line(1, 3)])
  bringsBack(1)
  // Ten pieces gave 6 each and the eleventh gave none. The first one back counts as the one
  // without points, so 60 stay; the next ten take 6 each.
  expect(has()[3]).toBe(60)
  bringsBack(10)
  expect(has()[3]).toBe(0)
})

test('a shirt that was changed for another size takes the points of the first one with it', () => {
  const { customId, earns, has, ...at } = club()
  const trade = shirtsFor(at, customId)
  earns(1)
  // What stands left of the arrow comes back, what stands right of it goes out. The points run 9 +
  // 20 = 29, still 29 after S became M at the same price, then 9 once L is back.
  for (const step of ['→ 1 S 9, 1 L 20', '1 S 9 → 1 M 9', '1 L 20 →']) trade(step)
  expect(has()[3]).toBe(9)
  trade('1 M 9 →')
  expect(has()[3]).toBe(0)
})

test('strangers have no points: none of them could spend what the others earned', () => {
  const { ask, bill, line, earns } = club()
  const stranger = ask('Custom/PageQuery', { isDefault: 1 }).list[0].customId
  earns(2)
  ask('Sale/Save', { ...bill, customId: stranger, sysSaleDetailList: [line(5, 3)] })
  expect(ask('CustomPoint/PageQuery').total).toBe(0)
  expect(() => ask('CustomPoint/SaveExchange', { customId: stranger, subPoints: 1, remark: '雨伞' })).toThrow(
    '不得大于结余积分',
  )
  const customInitPointsArrays = [{ customId: stranger, initPoints: 10 }]
  // Opening points are the other way in, and it is closed for him as well.
  expect(() => ask('CustomPoint/BatchSetInitPoints', { customInitPointsArrays })).toThrow('散客不累计积分')
})

test('a class without points of its own earns what the next one above it does, one with 0 earns nothing', () => {
  const { ask, root, earns, productId, sell, line, has } = club()
  const below = (parent: string, className: string, points?: number) => {
    ask('ProductClass/AddNode', { targetNodeClassId: parent, className, points })
    const nodes: { classId: string; className: string }[] = ask('ProductClass/SubNodeQuery', {
      targetNodeClassId: root.classId,
      isDeep: 1,
    })
    // The new class is looked up by its name among all below the root, so a test must not use one
    // name twice.
    return nodes.find(node => node.className === className)!.classId
  }
  earns(2)
  const drinks = below(root.classId, '饮料', 5)
  // Neither of the two new classes has points of its own, so the 2 of the root count: 3 × 2 = 6.
  ask('Product/Update', { productId, classId: below(below(root.classId, '日用'), '水杯') })
  sell([line(1, 3)])
  expect(has()[3]).toBe(6)
  ask('Product/Update', { productId, classId: below(drinks, '矿泉水') })
  sell([line(1, 3)])
  // The nearest class above decides: 5 from the drinks, not 2 from the root, so 6 + 15 = 21.
  expect(has()[3]).toBe(21)
  const cigarettes = below(root.classId, '香烟', 0)
  ask('Product/Update', { productId, classId: cigarettes })
  sell([line(1, 3)])
  expect(has()[3]).toBe(21)
  // Null, unlike 0, lets the root's 2 count again: 21 + 6 = 27.
  ask('ProductClass/UpdateNode', { classId: cigarettes, points: null })
  sell([line(1, 3)])
  expect(has()[3]).toBe(27)
})

test('a class keeps its points when it is renamed, and only some may change them', () => {
  const { ask, as, root, earns } = club()
  earns(3)
  ask('ProductClass/UpdateNode', { classId: root.classId, className: '全部' })
  expect(ask('ProductClass/RootQuery')).toMatchObject({ className: '全部', points: 3 })
  expect(() => earns(-1)).toThrow('积分值不能为负数')
  ask('Role/Save', { roleName: '理货' })
  const roleIds = ask('Role/PageQuery').list[0].roleId
  ask('RoleMenu/Save', { roleId: roleIds, menuList: [{ menuId: '20002', menuValue: '1111111111' }] })
  ask('User/Save', { roleIds, type: 2, userName: '店员', loginName: '13900000001', loginPassword: 'secret1' })
  const clerk = as(
    ask('User/PageQuery').list.find(({ userName }: { userName: string }) => userName === '店员').userId,
  )
  // The root was read before it had points, so the present 3 is sent along explicitly. Sending a
  // value back unchanged needs no right to change it; sending 4 does.
  clerk('ProductClass/UpdateNode', { ...root, className: '商品', points: 3 })
  expect(() => clerk('ProductClass/UpdateNode', { ...root, points: 4 })).toThrow('无此操作权限')
})
