import type { Call } from '../action.ts'
import { classWithSubclasses } from './classTree.ts'
import { Where } from '../query.ts'

/** The filters that every list of goods offers; the keyword may stand in the name, the code, any barcode or `columns`. */
export function chosenGoods({ db, body, user }: Call, ...columns: string[]): Where {
  const where = new Where('p.companyId = ? AND p.isDel = ?', user.companyId, body.flag('isDel'))
    .andIf(body.text('status'), 'p.status = ?')
    .andIf(body.text('productId'), 'p.productId = ?')
  const classId = body.text('classId') || body.text('productClassId')
  if (classId) where.in('p.classId', classWithSubclasses(db, classId))
  return where.search(body.text('searchKey'), 'p.searchText', ...columns)
}
