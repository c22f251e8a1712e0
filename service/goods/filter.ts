import type { Call } from '../action.ts'
import { classWithSubclasses } from './classTree.ts'
import { onLabel, plainCode } from './codes.ts'
import { Where } from '../query.ts'
import { sql } from '../sql.ts'

/** What a list of goods `p` looks for a keyword in: names with their specifications, and codes. */
const ofProducts = ['p.searchText', 'p.searchCodes']

/** The same for a list of SKUs `s`: of goods with several, each is found by its own specification and code. */
export const ofSkus = [
  `(p.productName || coalesce(s.specification, ''))`,
  `iif(p.skuOpen AND p.isOpenSkuCode, p.productCode || ',' || ${onLabel} || ',' || coalesce(s.skuCode, ''), p.searchCodes)`,
]

/** Goods that pass the filters which every list of them offers, removed ones too. */
export function matchingGoods({ db, body, user }: Call, columns: string[]): Where {
  const where = new Where(sql`p.companyId = ${user.companyId}`)
    .andIf(sql`p.status = ${body.text('status')}`)
    .andIf(sql`p.productId = ${body.text('productId')}`)
  const classId = body.text('classId') || body.text('productClassId')
  if (classId) where.in('p.classId', classWithSubclasses(db, classId))
  return where.search(plainCode(body.text('searchKey')), ...columns)
}

/** Of these, the goods that the shop has in its catalogue. */
export const chosenGoods = (call: Call, columns = ofProducts): Where =>
  matchingGoods(call, columns).and(sql`p.isDel = ${call.body.flag('isDel')}`)
