import type { Call } from '../action.ts'
import { classWithSubclasses } from '../actions/classTree.ts'
import { anywhere, contains, Where } from '../query.ts'

/** The filters that every list of goods offers; the keyword may stand in the name, the code, any barcode or `columns`. */
export function chosenGoods({ db, body, user }: Call, ...columns: string[]): Where {
  const { companyId } = user
  const where = new Where('p.companyId = ? AND p.isDel = ?', companyId, body.flag('isDel'))
    .andIf(body.text('status'), 'p.status = ?')
    .andIf(body.text('productId'), 'p.productId = ?')
  const classId = body.text('classId')
  if (classId) where.in('p.classId', classWithSubclasses(db, classId))
  const keyword = body.text('searchKey')
  if (!keyword) return where
  const pattern = anywhere(keyword)
  const own = ['p.productName', 'p.productCode', ...columns]
  return where.and(
    `${own.map(contains).join(' OR ')}
     OR p.productId IN (SELECT productId FROM ProductUnit WHERE companyId = ? AND ${contains('barCode')})
     OR p.productId IN (SELECT productId FROM ProductSku WHERE companyId = ? AND ${contains('skuCode')})`,
    ...own.map(() => pattern),
    companyId,
    pattern,
    companyId,
    pattern,
  )
}
