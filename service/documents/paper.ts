import type { Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import { savedDocument } from './detail.ts'
import type { DocumentKind } from './kind.ts'
import { kindOf } from './kinds/index.ts'
import { documentInReach, readersOf } from './reach.ts'
import { refuseIf } from '../refusal.ts'
import { count, minute, money } from '../figures.ts'
import { sql } from '../sql.ts'

/** A document as its partner gets it: the page behind a link and the sheet of paper tell the same. */
export interface Paper {
  title: string
  isVoid: boolean
  partner: [caption: string, name: string]
  /** What is to be paid, what was paid and what is left. */
  figures: (readonly [caption: string, amount: number, isOpen?: true])[]
  facts: [caption: string, value: string][]
  lines: PaperLine[]
  /** How the worth of the goods became what is to be paid, where the two differ. */
  sums: [caption: string, amount: number][]
  remark: string
}

export interface PaperLine {
  skuId: string
  name: string
  specification: string
  isGift: boolean
  price: number
  count: string
  tax: number
  amt: number
  /** Serial numbers, by which goods under guarantee are known again. */
  serials: string[]
}

/** The document of that kind, if the caller may see it with all that will stand on it, and so hand it out. */
export function documentToHandOut(call: Call, type: number, docId: string): string {
  const { user } = call
  const { right, isBought } = kindOf(type)!
  refuseIf(!user.worksWith(readersOf(right)) || (isBought && !user.seesBuyPrices), '无此操作权限')
  return documentInReach(call, type, docId).docId
}

/** A document as it is by now; nothing where it is gone. */
export function paperOf(db: Database, companyId: string, docId: string): Paper | undefined {
  const known = db.one(sql`SELECT type FROM Doc WHERE docId = ${docId} AND companyId = ${companyId}`)
  const kind = known && kindOf(known.type)
  return kind?.paper && tellPaper(kind, savedDocument(db, kind, docId))
}

function tellPaper(kind: DocumentKind, doc: Row): Paper {
  const amount = (column: keyof DocumentKind['amounts']): number => doc[kind.amounts[column] ?? ''] ?? 0
  const given = (rows: [string, string | null | undefined][]) =>
    rows.filter((row): row is [string, string] => !!row[1])
  return {
    title: kind.paper!.title,
    isVoid: doc.isWriteBack === 1,
    partner: [kind.partner!.table === 'Custom' ? '客户' : '供应商', doc[kind.partner!.name] ?? ''],
    ...moneyOf(kind, doc, amount),
    facts: given([
      ['单号', doc[kind.code]],
      ['日期', minute(doc[kind.date])],
      ['经手人', doc.busiUserName],
      ['结算账户', amount(paidColumn(kind)) ? doc.accountName : null],
      ['本单已核', doc.hxAmount ? money(doc.hxAmount) : null],
      ['收货人', doc.sendName],
      ['收货电话', doc.sendName && doc.sendLinkPhone],
      ['收货地址', doc.sendName && doc.sendAddress],
    ]),
    lines: (doc[kind.lines?.list ?? ''] ?? []).map((line: Row) => lineOf(kind, line)),
    remark: doc.remark,
  }
}

/** An order is paid by its deposit alone. */
const paidColumn = ({ amounts }: Pick<DocumentKind, 'amounts'>) =>
  amounts.paidAmt ? 'paidAmt' : 'depositAmt'

/** What the partner has to pay, or gets, and how that comes about. */
function moneyOf(
  { amounts, paper }: DocumentKind,
  { saleType, openAmt, isWriteBack }: Row,
  amount: (column: keyof DocumentKind['amounts']) => number,
): Pick<Paper, 'figures' | 'sums'> {
  const { paid, due, open } = paper!
  const [dueAmt, discountAmt] = [amount('dueAmt'), amount('discountAmt')]
  // Money on its own settles debts, and what is let off settles them, too.
  if (!due) return { figures: [[paid, amount('paidAmt')], ...some([['优惠', discountAmt]])], sums: [] }
  // Goods that were paid for ahead (2), or that the customer had left here (3).
  if (saleType > 1) return { figures: saleType === 2 ? [['本次抵扣', amount('goodsAmt')]] : [], sums: [] }

  const paidAmt = amount(paidColumn({ amounts }))
  const added = some([
    ['其他费用', amount('otherFee')],
    ['整单优惠', -discountAmt],
    ['扣除定金', amounts.paidAmt ? -amount('depositAmt') : 0],
  ])
  return {
    figures: [
      [due, dueAmt],
      [paid, paidAmt],
      ...(open && !isWriteBack ? [[open, openAmt, true] as const] : []),
    ],
    sums: added.length ? [['商品总额', amount('goodsAmt')], ...added] : [],
  }
}

const some = (rows: [string, number][]) => rows.filter(([, value]) => value !== 0)

const lineOf = ({ lines }: DocumentKind, line: Row): PaperLine => ({
  skuId: line.skuId,
  name: line.productName,
  specification: line.specification ?? '',
  isGift: line.giftFlag === 1,
  price: line[lines!.price!],
  count: `${count(line[lines!.count])}${line.unitName ?? ''}`,
  tax: line.taxAmt,
  amt: line.realAmt,
  serials: line.serialNoString?.split(',') ?? [],
})
