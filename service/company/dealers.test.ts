/*
 * Follows a dealer's application from the form, through the check of the SMS code, to the text
 * file in the data folder.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { newSmsCode } from '../people/checkCodes.ts'
import { testCompany } from '../testing.ts'

test('an application reaches its file as one line, and only from whoever holds the phone', () => {
  const { db, ask, folder } = testCompany()
  const letters = join(folder, 'dealer-applications.txt')
  const form = { name: '周建国', area: '无锡市', phone: '13712345678', remark: '有三家门店\n想了解价格' }
  const checkCode = newSmsCode(db, form.phone, 1)
  // The real code could itself be 000000, so the wrong one is chosen to differ from it.
  const wrong = checkCode === '000000' ? '000001' : '000000'
  expect(() => ask('manage/BmDealer/SaveOrUpdate', { ...form, checkCode: wrong })).toThrow('验证码错误')
  expect(existsSync(letters)).toBe(false)
  ask('manage/BmDealer/SaveOrUpdate', { ...form, checkCode })
  // The line break in the remark has become a space, and tabs part the fields.
  expect(readFileSync(letters, 'utf8')).toMatch(/^\S+\t周建国\t无锡市\t13712345678\t有三家门店 想了解价格\n$/)
})
