/*
 * Lays out the printed slip of a sale. The rows about money depend on the kind of sale and on what
 * the user chose to print; a pick-up shows only what it took. Field names come from the entry
 * kind, and pick-ups are told apart as in the list.
 */
import { $businessType } from '@/common/trade/businessType'
import { toNumber } from '@/common/values/numbers'
import type { Fact } from '@/components/facts/facts'
import type { Choices, SlipKind } from '@/print/slip/kind'
import { ofSales } from '@/print/slip/sheets'
import { sale } from '.'
import type { SavedSale } from './detail'
import { isPickUp, pickedUp } from './list'

/**
 * Beware that shows.price means hiding prices, as its label "隐藏价格" says: when set, the goods total
 * turns into "--" and the amount due is dropped, while the amount received stays.
 */
const settlement = (doc: SavedSale, shows: Choices['shows']): (false | Fact)[][] => [
  [
    shows.price ? ['', '--'] : ['商品总额', doc.saleAmt, 'amount'],
    shows.otherAmt && ['其他费用', doc.otherFee, 'amount'],
  ],
  [
    shows.discountRate && ['整单折扣', `${toNumber(doc.discountRate)}%`],
    shows.discountAmt && ['整单优惠', doc.discountAmt, 'amount'],
  ],
  [
    !shows.price && ['应收', doc.handleAmt, 'amount'],
    doc.depositAmt !== null && ['扣除定金', doc.depositAmt, 'amount'],
  ],
  [shows.account && ['结算账户', doc.accountName], ['实收', doc.receiveAmt, 'amount']],
]

const delivery = (doc: SavedSale): Fact[][] => [
  [
    ['收货人', doc.sendName],
    ['收货电话', doc.sendLinkPhone],
  ],
  [['收货地址', doc.sendAddress]],
]

export const saleSlip: SlipKind<SavedSale> = {
  busiType: $businessType.Sale,
  name: '销售单',
  names: sale.names,
  partner: doc => ['客户', doc.customName],
  warehouse: '出库仓库',
  tax: 'chosen',
  // Delivery needs both the choice and a recipient's name. The total owed is left out at 0; the
  // double negation makes that a plain false, as a bare 0 would end up in the row.
  money: (doc, shows) => [
    ...(isPickUp(doc) ? [[['本次抵扣', pickedUp(doc)] as Fact]] : settlement(doc, shows)),
    ...(shows.deliver && doc.sendName ? delivery(doc) : []),
    [
      shows.totalReceviceAmt &&
        !!toNumber(doc.totalReceviceAmt) && ['累计欠款', doc.totalReceviceAmt, 'amount'],
    ],
  ],
  sheets: ofSales,
  fields: {
    warehouse: '出库仓库',
    account: '结算账户',
    otherAmt: '其他费用',
    discountRate: '整单折扣',
    discountAmt: '整单优惠',
    deliver: '送货信息',
    totalReceviceAmt: '累计欠款',
    remark: '整单备注',
  },
  goodsFields: { barCode: '条形码', taxRate: '税率', madeData: '生产日期', price: '隐藏价格' },
  footer: '谢谢惠顾！',
}
