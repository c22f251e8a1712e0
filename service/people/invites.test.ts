/*
 * Follows one invitation from the owner's code to the reward: registration, purchase, request and
 * the list of requests. The purchase is written straight into the table, as no action used here
 * records it.
 */
import { expect, test } from 'vitest'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'
import { newSmsCode } from './checkCodes.ts'

test('who registers by a code is listed with its owner, whose reward is asked for once', () => {
  const { db, ask } = testCompany()
  const { inviteCode } = ask('User/Detail', { isNeedInviteCode: 1 })
  const userPhone = '13712345678'
  const checkCode = newSmsCode(db, userPhone, 1)
  ask('Register/Register', { userPhone, checkCode, password: 'secret', inviteCode })
  const invites = () => ask('Invite/InvitePageQuery').list
  expect(invites()).toMatchObject([{ companyName: '尾号5678的商家', isBuy: 0, isWithdraw: 0 }])
  expect(() => ask('Invite/SaveWithDraw')).toThrow('金额不足')

  // Amounts are kept in ten-thousandths, so 1000000 is read back as 100 below.
  db.run(sql`UPDATE Invite SET isBuy = 1, amount = 1000000`)
  expect(ask('Invite/InviteWithDrawTotalAmt')).toBe(100)
  ask('Invite/SaveWithDraw')
  // The first request set drawTime, so the UPDATE finds no open row this time and the action
  // refuses.
  expect(() => ask('Invite/SaveWithDraw')).toThrow('金额不足')
  expect(ask('Invite/InviteWithDrawTotalAmt')).toBe(0)
  expect(invites()).toMatchObject([{ isWithdraw: 1 }])
  expect(ask('Invite/WithDrawPageQuery').list).toMatchObject([{ userName: '管理员', amount: 100 }])
})
