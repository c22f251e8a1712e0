import { expect, test, vi } from 'vitest'
import { answer } from '../answer.ts'
import { checkBooks } from '../books.ts'
import type { Row } from '../database.ts'
import { AlreadySaved } from '../refusal.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'
import { kinds } from './kinds/index.ts'
import { shop } from './testShop.ts'

vi.mock('../answer.ts', async original => {
  const { answer } = await original<typeof import('../answer.ts')>()
  return { answer: vi.fn(answer) }
})

/** Kinds that can be edited: another try writes them anew. */
const editable = ['Invtak', 'SaleOffer', 'BuyOffer']

test('of every kind, what was changed after a save without an answer is written anew, or leads to what was saved', () => {
  const save = vi.mocked(answer).getMockImplementation()!
  const tried = new Set<string>()
  // The sample company has documents of every kind: here the phone hears nothing when it saves the first of each.
  vi.mocked(answer).mockImplementation((...question) => {
    const [db, folder, path, token, fields] = question
    const body = fields as Row
    const name = path.replace('/Save', '')
    const kind = kinds.find(kind => path === `${kind.name}/Save`)
    if (!kind || tried.has(name)) return save(...question)
    tried.add(name)
    const sends = (remark: string) =>
      save(db, folder, path, token, { [kind.code]: `${name}1`, ...body, formId: name, remark })
    const written = () => db.all(sql`SELECT docId, remark FROM Doc WHERE formId = ${name}`)

    const docId = sends('先')
    if (editable.includes(name) && !body.editStatus) {
      expect(sends('后'), path).toBe(docId)
      expect(written(), path).toEqual([{ docId, remark: '后' }])
    } else if (kind.counts) {
      expect(sends('后'), path).not.toBe(docId)
    } else {
      expect(() => sends('后'), path).toThrow(new AlreadySaved(docId as string))
      expect(written(), path).toEqual([{ docId, remark: '先' }])
    }
    return docId
  })
  const { db } = testCompany(true)
  expect(kinds.map(({ name }) => name).filter(name => !tried.has(name))).toEqual([])
  expect(checkBooks(db)).toEqual([])
})

test('an earlier try that was long on its way takes nothing back of a later one', () => {
  const { db, ask, customId, productId, piece } = shop()
  const accountId = db.value<string>(sql`SELECT accountId FROM Account`)
  const order = (offerCount: number, tryId: string) => ({
    formId: tryId.split('/')[0],
    tryId,
    customId,
    accountId,
    sysSaleOfferDetailList: [{ productId, skuId: 'water', productUnitId: piece, offerCount, offerPrice: 3 }],
  })
  const ordered = () => db.value(sql`SELECT total(count) / 1e4 FROM DocLine`)
  const offerId = ask<string>('SaleOffer/Save', order(4, 'new/2'))
  expect(ask('SaleOffer/Save', order(2, 'new/1'))).toBe(offerId)
  expect(ordered()).toBe(4)
  ask('SaleOffer/Update', { ...order(12, 'edit/10'), offerId })
  ask('SaleOffer/Update', { ...order(6, 'edit/9'), offerId })
  expect(ordered()).toBe(12)
  ask('SaleOffer/Update', { ...order(1, 'next/1'), offerId })
  expect(ordered()).toBe(1)
})

test('who asks later is told of the very try that got no answer', () => {
  const { db, ask, customId, productId, piece } = shop()
  const busiType = 200
  const order = {
    formId: 'form',
    offerCode: 'YS1',
    customId,
    accountId: db.value<string>(sql`SELECT accountId FROM Account`),
    sysSaleOfferDetailList: [
      { productId, skuId: 'water', productUnitId: piece, offerCount: 1, offerPrice: 3 },
    ],
  }
  const stands = (tryId: string, form: Row = {}) =>
    ask('Billno/IsSaved', { busiType, code: 'YS1', formId: 'form', tryId, ...form })?.stands
  expect(stands('first')).toBeUndefined()
  const docId = ask<string>('SaleOffer/Save', { ...order, tryId: 'first' })
  expect(stands('first')).toBe('asSent')
  expect(stands('corrected')).toBe('asBefore')
  ask('SaleOffer/Save', { ...order, tryId: 'corrected', remark: '后' })
  expect(stands('corrected')).toBe('asSent')

  // Opened later and saved as it was: that is no change, but there it is.
  const edit = { formId: 'edit', docId, code: 'YS2' }
  expect(stands('edited', edit)).toBe('asBefore')
  ask('SaleOffer/Update', { offerId: docId, formId: 'edit', tryId: 'edited' })
  expect(stands('edited', edit)).toBe('asSent')
  ask('SaleOffer/Update', { offerId: docId, formId: 'edit', tryId: 'edited again', remark: '改' })
  ask('SaleOffer/Audit', { offerIds: docId, auditStatus: 2 })
  expect(stands('edited again', edit)).toBe('asSent')
  ask('SaleOffer/WriteBack', { offerIds: docId })
  expect(stands('edited again', edit)).toBe('void')
})
