import { signedIn, type Actions } from '../action.ts'
import { pageOf } from '../query.ts'
import { classWithSubclasses } from './classTree.ts'
import { stockedGoods } from './stock.ts'

/**
 * Goods on sale of which there is less, or more, than the limit the shop set. A limit of 0 stands for none, unless the
 * page asks for these too.
 */
const beyond = (limit: 'lowStock' | 'highStock', sign: '<' | '>') =>
  signedIn(call => {
    const { db, body } = call
    const { from, joined, where } = stockedGoods(call)
    where.and(`p.warningSwitch = 1 AND s.upStatus = 1 AND ifnull(avalidCount, 0) ${sign} s.${limit} / 1e4`)
    if (body.text('isHaveEqualValue') !== '0') where.and(`s.${limit} != 0`)
    const classId = body.text('productClassId')
    if (classId) where.in('p.classId', classWithSubclasses(db, classId))
    return pageOf(db, body, {
      select: `productName, productCode, specification, unitName, ifnull(avalidCount, 0) AS avalidCount,
        ifnull(realCount, 0) AS realCount, s.${limit} / 1e4 AS ${limit}`,
      from: `${from} JOIN ProductUnit u ON u.productId = p.productId AND isMain = 1 JOIN Unit USING (unitId)`,
      joined,
      where,
      order: 'p.sort DESC, s.sort',
    })
  })

export const stockWarning: Actions = {
  'StockWarning/LowPageQuery': beyond('lowStock', '<'),
  'StockWarning/HigherPageQuery': beyond('highStock', '>'),
}
