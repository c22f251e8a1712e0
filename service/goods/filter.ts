import type { Call } from '../action.ts'
import { classWithSubclasses } from './classTree.ts'
import { onLabel, plainCode } from './codes.ts'
import { Where } from '../query.ts'

/** What a list of goods `p` looks for a keyword in: names with their specifications, and codes. */
const ofProducts = ['p.searchText', 'p.searchCodes']

/** The same for a list of SKUs `s`: of goods with several, each is found by its own specification and code. */
export const ofSkus = [
  `(p.productName || coalesce(s.specification, ''))`,
  `iif(p.skuOpen AND p.isOpenSkuCode, p.productCode || ',' || ${onLabel} || ',' || coalesce(s.skuCode, ''), p.searchCodes)`,
]

/** Goods that pass the filters which every list of them offers, removed ones too. */
export function matchingGoods({ db, body, user }: Call, columns: string[]): Where {
  const where = new Where('p.companyId = ?', user.companyId)
    .andIf(body.text('status'), 'p.status = ?')
    .andIf(body.text('productId'), 'p.productId = ?')
  const classId = body.text('classId') || body.text('productClassId')
  if (classId) where.in('p.classId', classWithSubclasses(db, classId))
  return where.search(plainCode(body.text('searchKey')), ...columns)
}

/** Of these, the goods that the shop has in its catalogue. */
export const chosenGoods = (call: Call, columns = ofProducts): Where =>
  matchingGoods(call, columns).and('p.isDel = ?', call.body.flag('isDel'))
