import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { createCompany } from '../company/newCompany.ts'
import { createService } from '../server.ts'

/** A shop whose links are opened by people who are not signed in. */
function sharing() {
  const company = shop()
  const service = createService(company.db, company.folder)
  return {
    ...company,
    codeOf: (source: object, ask = company.ask) =>
      ask<string>('ShortUrl/GenCode', { soureCode: encodeURIComponent(JSON.stringify(source)) }),
    async read(address: string) {
      const reply = await service.request(address)
      return { status: reply.status, headers: reply.headers, text: await reply.text() }
    },
  }
}

test('whoever has the link reads that sale and no more, as it is by now', async () => {
  const { ask, codeOf, read, sell, line, customId } = sharing()
  ask('Custom/Update', { customId, customName: '<script>老周</script>' })
  const saleId = sell([line(3, 3)], { receiveAmt: 4, remark: '"><img src=x>' })
  sell([line(7, 3)])
  const code = codeOf({ saleId, companyId: 'whatever the phone says' })

  const { status, text, headers } = await read(`/s.html?${code}&from=chat`)
  expect(status).toBe(200)
  expect(text).toContain('&lt;script&gt;老周&lt;/script&gt;')
  expect(text).toContain('&quot;&gt;&lt;img src=x&gt;')
  expect(text).toMatch(/本单欠款[^]*?5\.00/)
  expect(text).not.toContain('21.00')
  expect(headers.get('content-security-policy')).toContain("default-src 'none'")

  ask('Sale/WriteBack', { saleIds: saleId })
  expect((await read(`/s.html?${code}`)).text).toContain('已作废')
})

test('a code that was guessed, or is for another page, shows nothing', async () => {
  const { db, codeOf, read, sell, line } = sharing()
  const code = codeOf({ saleId: sell([line(3, 3)]) })
  for (const address of ['/s.html', `/s.html?${code.slice(1)}`, `/s.html?codeHash=${code}`]) {
    const { status, text } = await read(address)
    expect(status, address).toBe(404)
    expect(text).toContain('链接已失效')
  }
  // Nor does the database tell the codes.
  expect(JSON.stringify(db.all('SELECT * FROM ShortLink'))).not.toContain(code)
})

test('nobody shares what he may not see himself', () => {
  const { db, ask, as, codeOf, sell, line } = sharing()
  const saleId = sell([line(3, 3)])
  const stranger = createCompany(db, { phone: '13900000001', password: 'secret' })
  expect(() => codeOf({ saleId }, as(stranger))).toThrow('记录不存在')
  const roleId = ask<string>('Role/Save', { roleName: '销售' })
  ask('User/Save', {
    ...{ type: 2, userName: '小李', loginName: 'xiaoli', loginPassword: 'secret1', roleIds: roleId },
    pricePerm: '000000000',
  })
  const seller = db.value<string>("SELECT userId FROM User WHERE loginName = 'xiaoli'")
  expect(() => codeOf({ saleId }, as(seller))).toThrow('记录不存在')
  expect(() => codeOf({ companyId: 'x' })).toThrow('没有可分享的内容')
})
