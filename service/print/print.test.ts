/*
 * Runs the printing of documents from end to end against a test shop: through the service's
 * actions, then through the files they write or serve. Each test sets up a shop of its own and
 * acts as its main account, and two of them also as somebody with fewer rights. `textsOf` makes a
 * PDF comparable: it works because the text commands stand uncompressed in the file, with four hex
 * digits for a character.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { createCompany } from '../people/newCompany.ts'
import { shop } from '../documents/testShop.ts'
import { createService } from '../server.ts'
import { sql } from '../sql.ts'

/** What a reader of the PDF sees, page after page. */
const textsOf = (file: string) =>
  [...file.matchAll(/<([\da-f]+)> Tj/g)].map(([, hex]) =>
    String.fromCharCode(...hex!.match(/.{4}/g)!.map(code => parseInt(code, 16))),
  )

test('a document comes out of the cloud printer as it was saved, whatever the phone says of it', async () => {
  const { ask, db, as, folder, sell, line } = shop()
  const saleId = sell([line(3, 3)], { remark: '送后门' })
  const [template] = ask('UserPrinttemplate/List', { busiType: 'Sale', status: 0 })
  // `handleAmt` is a false total from the phone. Only `saleId` may count, so the printed amount
  // further down has to be 9.00, from 3 times 3.
  const drawn = {
    printTemplateFilePath: template.relativePath,
    printData: JSON.stringify({ saleId, handleAmt: 1 }),
    selfDefinePath: '../../2026-05-01_XS 1',
  }
  const path = ask<string>('CloudPrintBill/GenHtmlOrPdf', drawn)
  // `fileName` makes one dash of each run of other characters: "../../" becomes the leading dash,
  // and the blank before "1" another.
  expect(path).toMatch(/^pdf\/[\w-]+\/-2026-05-01_XS-1\.pdf$/)

  const stranger = as(createCompany(db, { phone: '13900000001', password: 'secret' }))
  expect(() => stranger('CloudPrintBill/GenHtmlOrPdf', drawn)).toThrow('记录不存在')

  expect(() => ask('CloudPrintSetting/BindCloudPrintDevice', { deviceCodes: '../x_1' })).toThrow('编号')
  // What stands before "_" is the printer: the folder read below is named 58200017, and another
  // company is refused that number even with another ending.
  ask('CloudPrintSetting/BindCloudPrintDevice', { deviceCodes: '58200017_a7k2' })
  expect(() => stranger('CloudPrintSetting/BindCloudPrintDevice', { deviceCodes: '58200017_1' })).toThrow(
    '其他商户',
  )
  const [{ deviceId }] = ask('CloudPrintSetting/List')
  const url = `http://shop.test/files/${path}`
  expect(() => stranger('CloudPrintSetting/PrintFileByUrl', { deviceId, url })).toThrow('打印机不存在')
  expect(() => ask('CloudPrintSetting/PrintFileByUrl', { deviceId, url: '/files/karvo.db' })).toThrow(
    '打印文件不存在',
  )
  ask('CloudPrintSetting/PrintFileByUrl', { deviceId, url })
  const printer = join(folder, 'cloud-printer/58200017')
  const [printed] = readdirSync(printer)
  const file = readFileSync(join(printer, printed!), 'latin1')
  expect(textsOf(file)).toEqual(expect.arrayContaining(['矿泉水', '3个', '9.00', '备注：送后门', '1/1']))

  const read = await createService(db, folder).request(`/files/${path}`)
  expect([read.status, read.headers.get('content-type')]).toEqual([200, 'application/pdf'])
})

test('a template is switched off for one user; only the main account does that for others', () => {
  const { ask, db, as, userId } = shop()
  ask('User/Save', { type: 2, userName: '小李', loginName: 'xiaoli', loginPassword: 'secret1' })
  const seller = db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'xiaoli'`)
  const asSeller = as(seller)
  // Status 0 asks for the templates that are switched on, so an empty list means "off". An empty
  // `queryUserId` asks for the caller's own.
  const isOn = (run = ask, queryUserId = '') =>
    run('UserPrinttemplate/List', { busiType: 'Sale', queryUserId, status: 0 }).length === 1
  ask('UserPrinttemplate/Setting', { templateId: `Sale.${seller}`, status: 1 })
  // The seller's template is off whoever looks at it, while the main account's own stays on.
  expect([isOn(), isOn(asSeller), isOn(ask, seller)]).toEqual([true, false, false])
  expect(() => asSeller('UserPrinttemplate/Setting', { templateId: `Sale.${userId}`, status: 1 })).toThrow(
    '无此操作权限',
  )
  asSeller('UserPrinttemplate/Setting', { templateId: `Sale.${seller}`, status: 0 })
  expect(isOn(asSeller)).toBe(true)
})

test('goods that fill several pages are all there, with the heads of the columns on each', async () => {
  const { ask, db, folder, sell, line } = shop()
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  const saleId = sell(
    Array.from({ length: 90 }, (_, i) => line(1, i + 1, { productName: `稻花香大米（${i + 1}号）` })),
  )
  const path = ask<string>('CloudPrintBill/GenHtmlOrPdf', {
    printTemplateFilePath: 'Sale',
    printData: JSON.stringify({ saleId }),
  })
  const reply = await createService(db, folder).request(`/files/${path}`)
  const texts = textsOf(await reply.text())
  // The heads are drawn once on each page, so these texts count the pages. The last foot must then
  // show that number twice, as in "5/5".
  const pages = texts.filter(text => text === '商品').length
  expect(pages).toBeGreaterThan(1)
  expect(texts).toContain(`${pages}/${pages}`)
  // Each of the 90 goods shows a price and an amount ending in ".00", which makes 180; the sums
  // below the table may add more.
  expect(texts.filter(text => /^\d+\.00$/.test(text)).length).toBeGreaterThanOrEqual(180)
})
