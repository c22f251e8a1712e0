/*
 * Checks shared links from end to end: who may make a code, what its page shows, and when it stops
 * opening. Each test builds its own shop with `sharing`, writes documents through `ask`, turns one
 * into a code with `codeOf` and opens it with `read`. The service runs on the shop's own database,
 * so a page shows at once what `ask` has changed.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { createCompany } from '../people/newCompany.ts'
import { createService } from '../server.ts'
import { sql } from '../sql.ts'

/** A shop whose links are opened by people who are not signed in. */
function sharing() {
  const company = shop()
  const service = createService(company.db, company.folder)
  return {
    ...company,
    // The source travels as URI-encoded JSON within the body. Another user's `ask` can be passed
    // to share in his name.
    codeOf: (source: object, ask = company.ask) =>
      ask<string>('ShortUrl/GenCode', { soureCode: encodeURIComponent(JSON.stringify(source)) }),
    // Only the address is sent, with nothing that tells who is reading.
    async read(address: string) {
      const reply = await service.request(address)
      return { status: reply.status, headers: reply.headers, text: await reply.text() }
    },
  }
}

test('whoever has the link reads that sale and no more, as it is by now', async () => {
  const { ask, codeOf, read, sell, line, customId } = sharing()
  ask('Custom/Update', { customId, customName: '<script>老周</script>' })
  // 3 at 3.00 make 9.00; with 4.00 received, 5.00 stays owed. The next sale comes to 21.00, which
  // must not show up on this one's page.
  const saleId = sell([line(3, 3)], { receiveAmt: 4, remark: '"><img src=x>' })
  sell([line(7, 3)])
  // The company in the source is made up, yet the link works: `newLink` takes it from the
  // signed-in user.
  const code = codeOf({ saleId, companyId: 'whatever the phone says' })

  const { status, text, headers } = await read(`/s.html?${code}&from=chat`)
  expect(status).toBe(200)
  expect(text).toContain('&lt;script&gt;老周&lt;/script&gt;')
  expect(text).toContain('&quot;&gt;&lt;img src=x&gt;')
  expect(text).toMatch(/本单欠款[^]*?5\.00/)
  expect(text).not.toContain('21.00')
  expect(headers.get('content-security-policy')).toContain("default-src 'none'")
  // Browsers hash exactly what stands between the tags, so the test does the same with the
  // delivered text; a single blank added by the template would make them drop the style.
  const style = text.match(/<style>([^]*)<\/style>/)![1]!
  expect(headers.get('content-security-policy')).toContain(
    createHash('sha256').update(style).digest('base64'),
  )

  // The code made before still opens the sale, now marked as void.
  ask('Sale/WriteBack', { saleIds: saleId })
  expect((await read(`/s.html?${code}`)).text).toContain('已作废')
})

test('a code that was guessed, or is for another page, shows nothing', async () => {
  const { db, codeOf, read, sell, line } = sharing()
  const code = codeOf({ saleId: sell([line(3, 3)]) })
  // No code at all, one lacking its first character, and the right one under a parameter name.
  for (const address of ['/s.html', `/s.html?${code.slice(1)}`, `/s.html?codeHash=${code}`]) {
    const { status, text } = await read(address)
    expect(status, address).toBe(404)
    expect(text).toContain('链接已失效')
  }
  // Nor does the database tell the codes.
  expect(JSON.stringify(db.all(sql`SELECT * FROM ShortLink`))).not.toContain(code)
})

test('a statement tells one customer’s days, by document or by goods, and adds up', async () => {
  const { ask, as, db, codeOf, read, sell, line, bill, productId, piece } = sharing()
  const { classId } = ask('CustomClass/RootQuery')
  const other = ask<string>('Custom/Save', { customName: '隔壁面馆', classId })
  sell([line(9, 3)], { customId: other })
  const customId = ask<string>('Custom/Save', { customName: '老周面馆', classId, initAmt: 20 })
  // The last second before the period, so its 3.00 belong to the opening debt; the next sale falls
  // in the last second of the period and still counts.
  sell([line(1, 3)], { customId, saleDate: '2026-04-30 23:59:59' })
  sell([line(4, 3)], { customId, saleDate: '2026-05-31 23:59:59', discountAmt: 1, receiveAmt: 5 })
  ask('SaleReturn/Save', {
    customId,
    warehouseId: bill.warehouseId,
    accountId: bill.accountId,
    inStatus: 1,
    realReturnAmt: 2,
    returnDate: '2026-05-02 08:00:00',
    sysSaleReturnDetailList: [
      {
        productId,
        productName: '矿泉水',
        skuId: 'water',
        productUnitId: piece,
        returnCount: 1,
        returnPrice: 3,
      },
    ],
  })
  const receipt = { customId, accountId: bill.accountId, receiveAmt: 4, discountAmt: 0.5 }
  ask('CustomReceive/Save', { ...receipt, receiveDate: '2026-05-03 08:00:00' })
  const voided = ask('CustomReceive/Save', { ...receipt, receiveAmt: 7, receiveDate: '2026-05-04 08:00:00' })
  ask('CustomReceive/WriteBack', { receiveIds: voided })

  // What he paid ahead, and fetched goods for, is none of his debts.
  const ahead = { customId, accountId: bill.accountId, czType: 1, projectName: '年卡', receive: 9 }
  ask('CustomCz/Save', { ...ahead, busiDate: '2026-05-05 08:00:00' })
  // Were these 9.00 counted, 本期应收 would read 17.00 instead of 8.00.
  sell([line(3, 3)], { customId, saleType: 2, saleDate: '2026-05-06 08:00:00' })

  const may = { customId, busiDateStart: '2026-05-01', busiDateEnd: '2026-05-31' }
  const code = codeOf({ ...may, companyId: 'x', customName: '隔壁面馆', totalAmt: 0 })
  // The style goes first and with its content, or its rules would stay behind as words. A minus
  // and its amount end up apart, as "- 7.00", because the tag between them becomes a blank.
  const words = async (page: string) =>
    (await read(`/${page}?${code}`)).text
      .replace(/<style>[^]*<\/style>|<[^>]*>/g, ' ')
      .replace(/\s+/g, ' ')
      .replaceAll('￥ ', '')
  // Opening 20 + 3 = 23. Due 4 × 3 - 1 - 3 returned = 8. Received 5 + 4 - 2 paid back = 7, without
  // the voided receipt. Closing 23 + 8 - 7 - 0.5 = 23.5.
  const sums = '期初欠款 23.00 本期应收 8.00 本期已收 - 7.00 本期优惠 - 0.50 期末欠款 23.50'
  const byDocument = await words('bill.html')
  expect(byDocument).toContain(sums)
  expect(byDocument).toContain('共3项')
  expect(byDocument).toContain('已退 2.00')
  // Neither the neighbour's sale of 27.00 nor the false name given in the source may appear.
  expect(byDocument).not.toMatch(/隔壁|77\.00|27\.00/)
  const byGoods = await words('bill_p.html')
  expect(byGoods).toContain(sums)
  // Sold 4 and returned 1 leaves 3 pieces for 9.00; the sale's discount of 1.00 belongs to no
  // goods and stands apart.
  expect(byGoods).toMatch(/矿泉水 9\.00 3个 .*商品合计 9\.00 其他费用及优惠 - 1\.00 本期应收 8\.00/)
  expect((await read(`/s.html?${code}`)).status).toBe(404)

  expect(() => codeOf({ customId })).toThrow('请选择账单周期')
  const stranger = createCompany(db, { phone: '13900000002', password: 'secret' })
  expect(() => codeOf(may, as(stranger))).toThrow('客户不存在')
  // This locks the one who shared it too, and his link stops opening.
  db.run(sql`UPDATE User SET isLock = 1`)
  expect((await read(`/bill.html?${code}`)).status).toBe(404)
})

test('nobody shares what he may not see himself', () => {
  const { db, ask, as, codeOf, sell, line } = sharing()
  const saleId = sell([line(3, 3)])
  const stranger = createCompany(db, { phone: '13900000001', password: 'secret' })
  // `ask` throws at once rather than returning a promise, so the call is wrapped for `toThrow` and
  // needs no await.
  expect(() => codeOf({ saleId }, as(stranger))).toThrow('记录不存在')
  ask('Role/Save', { roleName: '销售' })
  const roleId = db.value<string>(sql`SELECT roleId FROM Role WHERE roleName = '销售'`)
  ask('User/Save', {
    type: 2,
    userName: '小李',
    loginName: 'xiaoli',
    loginPassword: 'secret1',
    roleIds: roleId,
    pricePerm: '000000000',
  })
  const seller = db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'xiaoli'`)
  // The role has been given no menus yet, so he is refused before it matters whose sale it is.
  expect(() => codeOf({ saleId }, as(seller))).toThrow('无此操作权限')
  // He sells, but sees only his own sales.
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '10002', menuValue: '1100000000' }] })
  expect(() => codeOf({ saleId }, as(seller))).toThrow('记录不存在')
  // A source that names no record of any sort is refused, too.
  expect(() => codeOf({ companyId: 'x' })).toThrow('没有可分享的内容')
})
