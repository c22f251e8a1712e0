import { concerned, type Actions, type Call } from '../action.ts'
import { scale } from '../body.ts'
import { writesOffSales } from '../documents/writeOffs.ts'
import { customInReach } from '../partners/custom.ts'
import { balance, customKind } from '../partners/partner.ts'

const sale = 201
const saleReturn = 202

interface Bill {
  type: number
  month: string
  dueAmt: number
  /** What was left unpaid when the bill was written: of a sale it is positive, of a return negative. */
  arrears: number
  writtenOff: number
}

/** Every bill in the customer's ledger, newest first. A deposit was paid before, so it is no debt of the sale. */
const billsOf = ({ db }: Call, customId: string) =>
  db.all<Bill>(
    `SELECT m.type, substr(m.busiDate, 1, 7) AS month, dueAmt,
       arrearsAmt - m.paidAmt - m.discountAmt - iif(m.type = ${sale}, depositAmt, 0) AS arrears,
       coalesce((SELECT sum(amt) FROM WriteOff w
         JOIN Doc other ON other.docId = iif(m.type = ${saleReturn}, billDocId, payerDocId) AND other.isWriteBack = 0
         WHERE iif(m.type = ${saleReturn}, payerDocId, billDocId) = m.docId), 0) AS writtenOff
     FROM PartnerMove m JOIN Doc USING (docId)
     WHERE m.partnerId = ? AND m.isWriteBack = 0 AND m.type NOT IN (103, 105, 106)
     ORDER BY m.busiDate DESC, moveId DESC`,
    customId,
  )

/** The part of a bill that is still open where money settles the oldest bills first: what is owed lies on the newest. */
function openPart(arrears: number, owed: number): number {
  if (arrears * owed <= 0) return 0
  return Math.abs(arrears) < Math.abs(owed) ? arrears : owed
}

/** The customer's statement: sales and returns by month, and how much of them has been settled since. */
export const reconciliation: Actions = {
  'CustomReceivable/Reconciliation': concerned(customKind.work, call => {
    const { db, body } = call
    const customId = customInReach(call, body.text('correspondingUnitId'))
    const [first, last] = [body.text('startMonth', 7), body.text('endMonth', 7) || '9999']
    const byHand = writesOffSales(call)
    let owed = db.value(`SELECT ${balance(customKind)} FROM Custom p WHERE customId = ?`, customId)
    const bills = billsOf(call, customId).map(bill => {
      const { arrears, writtenOff } = bill
      const open = byHand ? arrears - Math.sign(arrears) * writtenOff : openPart(arrears, owed)
      owed -= open
      return { ...bill, settled: arrears - open }
    })
    const months = new Set(bills.map(bill => bill.month).filter(month => month >= first && month <= last))
    const arrearsMonthList = [...months].map(month => {
      const sum = (type: number, field: 'dueAmt' | 'arrears' | 'settled') =>
        bills
          .filter(bill => bill.month === month && bill.type === type)
          .reduce((total, bill) => total + bill[field], 0) / scale
      return {
        month,
        saleAmt: sum(sale, 'dueAmt'),
        receviveArrearsAmt: sum(sale, 'arrears'),
        saleHxAmount: sum(sale, 'settled'),
        payArrearsAmt: 0 - sum(saleReturn, 'arrears'),
        saleReturnHxAmount: 0 - sum(saleReturn, 'settled'),
      }
    })
    return { arrearsMonthList }
  }),
}
