/*
 * Builds the detail page for stored money or for goods left with the shop, from one StoredKind.
 * The kind supplies the wording, the business type and the name of the right to make it void; its
 * unit, set only for goods, decides which quantities appear. Document amounts feed the figures at
 * the top, while limitCount and useCount of each line feed the notes and the sheet.
 */
import type { Facts, Figure } from '@/components/facts/facts'
import { $appUrl } from '@/common/request/appUrl'
import { time } from '@/common/values/filters'
import { left, toNumber, type Numeric } from '@/common/values/numbers'
import type { SavedLine } from '@/documents/copy'
import { makeVoid } from '@/documents/detail/actions'
import type { DetailKind, ReadLine, SavedDocument } from '@/documents/detail/kind'
import type { StoredKind } from '.'

/** A sale that took something of it. */
export interface PickUp {
  saleId: string
  saleCode: string
  saleDate: string
  czAmount: Numeric
}

export interface Stored extends SavedDocument {
  czId: string
  czCode: string
  busiDate: string
  projectName: string
  customName: string
  accountName: string | null
  receive: Numeric
  discount: Numeric
  amount: Numeric
  useAmount: Numeric
  czStatus: number
  sysSaleExtendList: PickUp[] | null
}

interface StoredLine extends SavedLine {
  /**
   * names.count points at this field, so it serves as the quantity of the line.
   */
  limitCount: Numeric
  useCount: Numeric
}

/**
 * Indexed by czStatus, so the order is fixed: 0 nothing fetched, 1 a part, 2 all.
 */
const states = ['未提货', '部分提货', '已全提货']

export function storedDetail(kind: StoredKind): DetailKind<Stored, StoredLine> {
  const { noun, busiType, subject, unit, goods } = kind
  // Joins number and unit without a space: 12 and 件 become 12件.
  const counted = (count: Numeric, { unitName }: StoredLine) => `${toNumber(count)}${unitName}`
  const open = ({ limitCount, useCount }: StoredLine) => left(limitCount, useCount)
  // What is still to be fetched is left out once nothing remains.
  const picked = (line: StoredLine): Facts => [
    ['已提', counted(line.useCount, line)],
    open(line) > 0 && ['待提', counted(open(line), line)],
  ]

  return {
    title: `${noun}详情`,
    busiType,
    names: {
      id: 'czId',
      ids: 'czId',
      lines: 'sysCustomCzDetailExtendList',
      count: 'limitCount',
      price: 'price',
    },
    param: 'czId',
    url: $appUrl.URL_CustomCz_Detail,
    failed: `获取销售${noun}单详情失败！`,
    flags: ['isDorefreshCustomCz'],

    head: doc => ['客户名称', doc.customName],
    stamp: doc => (doc.isWriteBack === 1 ? ['已作废', 'void'] : undefined),
    // Without a unit the last entry is undefined, so money gets no suffix, while goods get "/件".
    // String narrows the caption again, because the inner arrays are typed as a mix of texts and
    // amounts.
    figures: doc =>
      [
        [`本次${noun}`, doc.amount],
        [`已用${noun}`, doc.useAmount],
        [`剩余${noun}`, left(doc.amount, doc.useAmount)],
      ].map(([caption, amount]): Figure => [String(caption), amount, false, unit && `/${unit}`]),
    facts: doc => [
      ['单号', doc.czCode],
      ['项目', doc.projectName],
      ['业务日期', time(doc.busiDate)],
      ['经手人', doc.busiUserName],
      ['单据状态', doc.isWriteBack === 1 ? '已作废' : states[doc.czStatus]],
      ['结算账户', doc.accountName],
      ['本单实收', doc.receive, 'amount'],
      ['本单优惠', doc.discount, 'amount'],
    ],
    sections: [
      {
        title: goods,
        ifAny: unit ? undefined : true,
        countsOnly: true,
        countName: unit && noun,
        notes: picked,
        sheet: `${noun}信息`,
        // For stored money the two quantities that depend on a limit are dropped, and only what
        // was taken remains. The double negation turns a missing unit into false.
        sheetFacts: (line: ReadLine & StoredLine) => [
          ['规格/属性', line.specification],
          ['单价', line.price, 'amount'],
          !!unit && ['寄存量', counted(line.limitCount, line)],
          ['已提量', counted(line.useCount, line)],
          !!unit && ['待提量', counted(open(line), line)],
        ],
      },
    ],
    // Offered only while the document is not void; the name becomes storedValue.void or
    // deposit.void.
    actions: doc => [doc.isWriteBack === 0 && makeVoid(`${subject}.void`, $appUrl.URL_CustomCz_WriteBack)],
  }
}
