/*
 * Checks which steps `stepsOf` offers in each state of an order, and that '详情' comes last in all
 * of them.
 */
import { expect, test } from 'vitest'
import { stepsOf } from './steps'

test.each([
  ['待接单', 0, 0, '接单 取消 详情', '接单 详情'],
  ['已取消', 1, 0, '详情', '详情'],
  ['已接单', 2, 0, '发货 完成 详情', '发货 详情'],
  ['已送货, in part', 3, 1, '补货 完成 详情', '补货 详情'],
  ['已送货, as a whole', 3, 2, '完成 详情', '完成 详情'],
  ['已完成', 4, 2, '详情', '详情'],
])('an order that is %s offers its steps', (_, orderStatus, turnSaleStatus, main, staff) => {
  const order = { orderStatus, turnSaleStatus }
  // The main account comes first, then the staff, in the order of the two expected columns.
  expect([true, false].map(isMain => stepsOf(order, isMain).join(' '))).toEqual([main, staff])
})
