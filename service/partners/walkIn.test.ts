/*
 * Drives the customer actions through a test shop and reads isWalkIn back after each step. The
 * order of the steps matters, since a mark once set outlasts a sale and a change of default, but
 * not a phone number.
 */
import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'

test('whoever comes in goes by the name of the opening’s customer, and of a default one of whom nothing is known', () => {
  const { ask, line, sell, customId: first } = shop()
  const { classId } = ask('CustomClass/RootQuery')
  const gradeId = ask<string>('CustomGrade/Save', { gradeName: '金卡', precent: 90, pfPrecent: 90 })
  const save = (customName: string, fields: object) =>
    ask<string>('Custom/Save', { customName, classId, ...fields })
  const isWalkIn = (customId: string) => ask('Custom/Detail', { customId }).isWalkIn === 1

  // One known fact is enough to keep a new default customer from being marked. A limit of 0 counts
  // as one, because settleWalkIn asks for NULL there.
  for (const [customName, known] of Object.entries({
    电话: { phone: '13800000007' },
    等级: { gradeId },
    账期: { accPeriodType: 0, maxArrears: 0 },
    期初: { initAmt: 5 },
    预收: { prepaidAmt: 5 },
  }))
    expect(isWalkIn(save(customName, { ...known, isDefault: 1 })), customName).toBe(false)

  const regular = save('老王', {})
  expect(isWalkIn(regular)).toBe(false)
  sell([line(1, 3)], { customId: regular })
  ask('Custom/Update', { customId: regular, isDefault: 1 })
  expect(isWalkIn(regular), 'has traded').toBe(false)

  const retail = save('零售客户', {})
  ask('Custom/Update', { customId: retail, isDefault: 1 })
  expect(isWalkIn(retail)).toBe(true)
  sell([line(1, 2.5)], { customId: retail })
  // By now this customer has traded, yet he stays marked: his own isWalkIn satisfies the OR in
  // settleWalkIn.
  save('零散', { isDefault: 1 })
  expect(isWalkIn(retail), 'another is the default').toBe(true)
  ask('Custom/Update', { customId: retail, phone: '13800000008' })
  expect(isWalkIn(retail), 'has a phone').toBe(false)

  // The customer of the opening carries walkInCode, which the UPDATE in settleWalkIn leaves out.
  ask('Custom/Update', { customId: first, phone: '13800000009', gradeId, initAmt: 5 })
  expect(isWalkIn(first)).toBe(true)
})
