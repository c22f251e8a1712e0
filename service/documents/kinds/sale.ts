import { allowed, signedIn, writing, type Actions, type Call } from '../../action.ts'
import { customInReach, seesCustom } from '../../partners/custom.ts'
import { balance, customKind } from '../../partners/partner.ts'
import { movePoints } from '../../partners/earnedPoints.ts'
import { isWalkIn } from '../../partners/walkIn.ts'
import type { Right } from '../../people/menus.ts'
import { Where } from '../../query.ts'
import { types } from '../../recordTypes.ts'
import { refuseIf } from '../../refusal.ts'
import { isOfOwnOrder, visibleDocuments } from '../../scope.ts'
import { sql } from '../../sql.ts'
import { countDocuments } from '../count.ts'
import { documentDetail } from '../detail.ts'
import { customer, type DocumentKind } from '../kind.ts'
import { asked, documentPage, documentTotals } from '../list.ts'
import { saveOnce } from '../once.ts'
import { settled } from '../open.ts'
import { isPickUp, pickUp } from '../pickUps.ts'
import { documentToChange, readable } from '../reach.ts'
import { shopOrders } from '../shopOrders.ts'

/** Whoever writes sales finds them, also where he turns them from pre-orders or online orders alone. */
const list: Right[] = ['sale.see', 'sale.add', 'saleOffer.approve', 'shop.see']

const { bills, goodsBack } = settled.Custom
const billTypes = [...bills, goodsBack]

/** Whoever looks at one customer finds what colleagues have sold to him out of his own orders, too. */
function salesInReach({ user, body }: Call): Where {
  const visible = visibleDocuments(user)
  if (!body.text('customId')) return visible
  return new Where(sql`${visible} OR Doc.companyId = ${user.companyId} AND ${isOfOwnOrder(user)}`)
}

const actions: Actions = {
  /** Whoever approves pre-orders, or works on those of the online shop, turns them into sales as well. */
  'Sale/Save': writing.signedIn(call => {
    const { user, body } = call
    const right = body.text('offerId') ? 'saleOffer.approve' : body.text('orderId') ? 'shop.see' : 'sale.add'
    refuseIf(!user.may(right), '无此操作权限')
    return saveOnce(call, sale)
  }),

  /** Whoever works with a customer or an online order sees its sales without the right to the list. */
  'Sale/PageQuery': signedIn(call => {
    const { db, user, body } = call
    const customId = body.text('customId')
    const may = customId || body.text('orderId') || user.may(...list)
    refuseIf(!may, '无此操作权限')
    const [owes, settles] = [body.text('hxStatus') === '3', user.may('receipt.add')]
    if (!customId || !(owes || (settles && body.flag('isNeedHx'))))
      return documentPage(call, sale, salesInReach(call))
    // What a customer owes is one debt, whoever sold to him in whichever store, and whatever kind of bill it stands on.
    customInReach(call)
    const all = new Where(sql`Doc.companyId = ${user.companyId}`)
    const types = owes ? billTypes : [sale.type]
    // Whoever takes his money finds all that it can settle; others learn whether he owes anything.
    return settles
      ? documentPage(call, sale, all, types)
      : { list: [], total: countDocuments(db, asked(call, sale, all, types)) }
  }),

  'Sale/PageQueryTotal': allowed([...list, 'receivable.see'], call =>
    documentTotals(call, sale, salesInReach(call)),
  ),

  'Sale/Detail': readable('sale', call => {
    const bill = documentDetail(call, sale)
    const { db } = call
    const told = { ...bill, depositAmt: bill.depositAmt || null }
    // What other strangers owe is nobody's business who walks in.
    if (isWalkIn(db, bill.customId)) return told
    const owed = sql`SELECT ${balance(customKind)} / 1e4 FROM Custom p WHERE customId = ${bill.customId}`
    return { ...told, totalReceviceAmt: seesCustom(call, bill.customId) ? db.value(owed) : null }
  }),

  /** Only what is sent changes. */
  'Sale/UpdateExtend': writing.allowed('sale.change', call => {
    const { db, body } = call
    const changes = {
      remark: body.textIfSent('remark', 2048),
      deliveryCompany: body.text('deliveryCompany') || undefined,
      deliveryNo: body.text('deliveryNo') || undefined,
      deliveryFee: body.amount('deliveryFee') ?? undefined,
    }
    const { docId } = documentToChange(call, sale.type, body.text('saleId'))
    db.update('Doc', changes, { docId })
  }),
}

/** Goods leave for a customer, at once or when they are stocked out; he pays now, later or in parts. */
export const sale: DocumentKind = {
  type: types.sale,
  name: 'Sale',
  id: 'saleId',
  code: 'saleCode',
  date: 'saleDate',
  right: 'sale',
  partner: customer,
  warehouses: ['warehouseId'],
  amounts: {
    goodsAmt: 'saleAmt',
    otherFee: 'otherFee',
    discountRate: 'discountRate',
    discountAmt: 'discountAmt',
    dueAmt: 'handleAmt',
    paidAmt: 'receiveAmt',
    depositAmt: 'depositAmt',
  },
  subType: 'saleType',
  preOrder: types.salePreOrder,
  shopOrders,
  stocked: { field: 'outStatus', action: 'BatchOutStorage', done: '单据已出库' },
  lines: {
    list: 'sysSaleDetailList',
    count: 'saleCount',
    price: 'salePrice',
    amt: 'saleAmt',
    taxed: true,
    moves: () => [{ way: 'out' }],
  },
  // A deposit was taken off the balance when it was paid; the sale that uses it up puts it back.
  owes: doc => ({ arrearsAmt: doc.dueAmt + doc.depositAmt, paidAmt: doc.paidAmt }),
  earns: doc => doc.paidAmt,
  isPrepaid: isPickUp,
  paper: { title: '销售单', paid: '实收', due: '应收', open: '本单欠款' },
  posted(call, doc) {
    if (isPickUp(doc)) pickUp(call, doc)
    movePoints(call, doc, 'sold')
  },
  columns: `Doc.type AS busiType, CAST(Doc.subType AS INTEGER) AS saleType,
    (SELECT sum(amount) FROM PickUp WHERE saleDocId = Doc.docId) / 1e4 AS czAmount`,
  // Picked up from what was paid or deposited before, or sold now.
  asks: (where, body) =>
    where.andIf(sql`(coalesce(Doc.subType, '') IN ('2', '3')) = ${body.number('saleTypeQueryRange')}`),
  actions,
}
