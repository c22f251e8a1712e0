import { allowed, type Actions, type Call } from '../action.ts'
import { orderOf, pageOf, Where } from '../query.ts'
import { visibleCustoms } from '../partners/custom.ts'
import { balance, customKind, narrow, supplierKind, type Kind } from '../partners/partner.ts'
import type { Right } from '../people/menus.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'

/** Receivables and payables: the partners with what their balance is made of. */
interface Balances {
  kind: Kind
  /** The type of the documents that only settle debts, and the name that their sum goes by. */
  settling: number
  settled: 'receiveAmt' | 'payAmt'
  /** The filter that leaves only those with a debt. */
  owing: string
  /** Which partners the caller may see. */
  visible: (call: Call) => Where
  rights: Right[]
}

const receivables: Balances = {
  kind: customKind,
  settling: types.receipt,
  settled: 'receiveAmt',
  owing: 'queryReceiveableType',
  visible: visibleCustoms,
  rights: ['receivable.see', 'custom.see'],
}

const payables: Balances = {
  kind: supplierKind,
  settling: types.payment,
  settled: 'payAmt',
  owing: 'queryHandleType',
  visible: ({ user }) => new Where(sql`p.companyId = ${user.companyId}`),
  rights: ['payable.see', 'supplier.see'],
}

/**
 * Opening debt − opening advance + addAmt − settled − discountAmt = totalAmt, always. Entries are told apart by their type
 * alone, the last numbers are those of opening balances: the index of the ledger then holds all that is added up.
 */
function figures({ settling, settled }: Balances): [name: string, sum: string][] {
  const sum = (amount: string) => `coalesce(sum(${amount}), 0)`
  return [
    ['initAmt', 'p.initAmt'],
    ['prepaidAmt', 'p.prepaidAmt'],
    [
      'addAmt',
      sum(
        `iif(type = ${settling} OR type >= ${types.accountOpening}, 0, arrearsAmt - paidAmt - discountAmt)`,
      ),
    ],
    [settled, sum(`iif(type = ${settling}, paidAmt, 0)`)],
    ['discountAmt', sum(`iif(type = ${settling}, discountAmt, 0)`)],
    ['refundAmt', '0'],
    ['totalAmt', sum('arrearsAmt - paidAmt - discountAmt')],
  ]
}

const from = ({ kind: { table, stem } }: Balances) =>
  raw`${table} p JOIN ClassNode USING (classId)
    LEFT JOIN PartnerMove m ON m.partnerId = p.${stem}Id AND m.isWriteBack = 0`

function asked(call: Call, { kind, owing, visible }: Balances): Where {
  const { db, user, body } = call
  const [partners, id, code] = [raw(kind.table), raw`${kind.stem}Id`, raw`${kind.stem}Code`]
  // Whole codes are sent to look one partner up: it is that one and no other, in use or not.
  const exact = db.one(
    sql`SELECT ${id} AS id FROM ${partners}
      WHERE companyId = ${user.companyId} AND ${code} = ${body.text('searchKey')} AND isDel = 0`,
  )
  if (exact) return visible(call).and(sql`p.${id} = ${exact.id}`)
  const where = narrow(call, kind, visible(call))
  // Whoever is stopped owes all the same: 0 asks for everybody here, 1 for the stopped ones alone.
  if (body.flag('status')) where.and(sql`p.status = 1`)
  return body.flag(owing) ? where.and(sql`${balance(kind)} > 0`) : where
}

const list = (balances: Balances) =>
  allowed(balances.rights, call => {
    const { stem, table } = balances.kind
    const amounts = figures(balances).map(([name, sum]) => `${sum} / 1e4 AS ${name}`)
    return pageOf(call.db, call.body, {
      select: raw`p.${stem}Id, ${stem}Code, ${stem}Name, className, p.classId, phone, address, status, ${amounts}`,
      from: from(balances),
      counted: raw`${table} p`,
      where: asked(call, balances),
      group: raw`p.${stem}Id`,
      order: orderOf(call.body, { totalAmt: 'totalAmt', total_amt: 'totalAmt' }, `${stem}Code`),
    })
  })

const total = (balances: Balances) =>
  allowed(balances.rights, call => {
    const where = asked(call, balances)
    const each = figures(balances).map(([name, sum]) => `${sum} AS ${name}`)
    const all = figures(balances).map(([name]) => `coalesce(sum(${name}), 0) / 1e4 AS ${name}`)
    return call.db.one(
      sql`SELECT ${raw(all)} FROM (
        SELECT ${raw(each)} FROM ${from(balances)} WHERE ${where} GROUP BY p.${raw(balances.kind.stem)}Id)`,
    )
  })

export const balanceLists: Actions = {
  'CustomReceivable/PageQuery': list(receivables),
  'CustomReceivable/TotalSum': total(receivables),
  'SupplierHandle/PageQuery': list(payables),
  'SupplierHandle/TotalSum': total(payables),
}
