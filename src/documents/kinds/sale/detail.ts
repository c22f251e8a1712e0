/*
 * Describes the page of one saved sale: stamp, sums, goods, delivery, links to the documents it
 * came from, and what can be done with it. Two questions run through it: whether the sale is a
 * pick-up, which owes nothing and shows only what it took, and whether it is void, which takes
 * away voiding and moving goods. What concerns debts and write-offs comes from the shared settling
 * helper, so that the stamp, the facts and the open amount agree. Printing, sharing and copying
 * receive the loaded record itself.
 */
import type { Facts, Figure } from '@/components/facts/facts'
import { $appUrl } from '@/common/request/appUrl'
import { isOn } from '@/common/session/settings'
import { $businessType } from '@/common/trade/businessType'
import { money, time, year } from '@/common/values/filters'
import { decimal, sum, toNumber, type Numeric } from '@/common/values/numbers'
import type { SavedLine } from '@/documents/copy'
import { makeVoid, moveGoods, print } from '@/documents/detail/actions'
import type { DetailKind, ReadLine, SavedDocument } from '@/documents/detail/kind'
import { customWriteOffs, settling, type Settled } from '@/documents/detail/settled'
import { navigateTo } from '@/shell/pages'
import { sale } from '.'
import { isPickUp, pickedUp } from './list'
import { shareSale } from './share'
import { saleSlip } from './slip'

/** A sale as the service tells it; copying, printing and sharing work with the same record. */
export interface SavedSale extends SavedDocument, Settled {
  saleId: string
  saleCode: string
  saleDate: string
  /** 0 wholesale, 1 retail; 2 and 3 pick up what was paid or deposited before. */
  saleType: number
  customId: string
  customName: string
  warehouseId: string
  warehouseName: string | null
  accountName: string | null
  /**
   * 0 while the goods wait in the warehouse, 1 once they are out.
   */
  outStatus: number
  saleAmt: Numeric
  discountRate: Numeric
  discountAmt: Numeric
  /**
   * Null when no deposit was used; the settlement then leaves its row out.
   */
  depositAmt: Numeric
  otherFee: Numeric
  handleAmt: Numeric
  receiveAmt: Numeric
  /** What the customer owes by now, this sale included. What other strangers owe is no business of the walk-in customer's. */
  totalReceviceAmt?: Numeric
  /** What a pick-up took. */
  czAmount: Numeric
  /**
   * Set together with offerCode on a sale made from a presale; null otherwise. Such a sale can't
   * be copied.
   */
  offerId: string | null
  offerCode: string | null
  orderId: string | null
  orderCode: string | null
  /**
   * Null means that there is no delivery, and the whole delivery group stays empty.
   */
  sendName: string | null
  sendLinkPhone: string | null
  sendAddress: string | null
  sendDate: string | null
  sysSaleDetailList: SavedLine[]
}

/**
 * Looked up by saleType, so the order is fixed by the numbers the service uses.
 */
const types = ['批发', '零售', '储值提货', '寄存提货']

/**
 * Bound to one setting here; stamp, facts, records and the marking of open amounts all go through
 * it.
 */
const settled = settling<SavedSale>('SaleWriteOff')
const { owes } = settled

/**
 * The saved price is already reduced, so the full one is put together again: 80 with 20 off gives
 * 100 and "折扣" 80, the share that is paid and not the one let off. A full price of 0 yields 0
 * instead of a division by zero.
 */
const discountOf = ({ price, discountAmt }: ReadLine): Facts => {
  if (!isOn('LineDiscount')) return []
  const full = sum([price, discountAmt])
  return [
    ['原价', money(full)],
    ['折扣', `${money(full ? decimal(price).times(100).div(full).toNumber() : 0)}%`],
  ]
}

export const saleDetail: DetailKind<SavedSale> = {
  title: '销售单详情',
  busiType: $businessType.Sale,
  names: sale.names,
  param: 'saleId',
  url: $appUrl.URL_Sale_Detail,
  failed: '获取销售单详情失败！',
  // Made void, it opens the goods of an online order again.
  flags: [...sale.flags, 'isDorefreshStoreOrder'],

  head: doc => ['客户名称', doc.customName],
  // A pick-up that was made void falls through to the common stamp, which then says so.
  stamp: doc => (isPickUp(doc) && doc.isWriteBack === 0 ? ['已提货', 'done'] : settled.stamp(doc)),
  figures: doc =>
    isPickUp(doc)
      ? []
      : [
          ['应收', doc.handleAmt],
          ['实收', doc.receiveAmt],
          ['本单欠款', doc.openAmt, owes(doc)],
        ],
  // Pick-ups skip the write-off facts, since they leave no debt. The warehouse is left out when
  // the record names none.
  facts: doc => [
    ['单号', doc.saleCode],
    ['类型', types[doc.saleType]],
    ['业务日期', time(doc.saleDate)],
    ['经手人', doc.busiUserName],
    ...(isPickUp(doc) ? [] : settled.facts(doc)),
    doc.warehouseName !== null && ['出库仓库', doc.warehouseName],
    settled.state(doc, doc.outStatus === 1, '出库'),
  ],
  // A sale may stem from a presale or an order; a null code leaves the link out.
  links: doc => [
    doc.offerCode !== null && {
      caption: '关联单据',
      text: doc.offerCode,
      page: '/pages/saleModule/salePre/Detail',
      params: { offerId: doc.offerId },
    },
    doc.orderCode !== null && {
      caption: '关联单据',
      text: doc.orderCode,
      page: '/pages/orderModule/order/Detail',
      params: { orderId: doc.orderId, customName: doc.customName },
    },
  ],
  writeOffs: {
    ...customWriteOffs,
    isUsed: settled.hasRecords,
    query: ({ customId, saleId }) => ({ customId, saleId }),
  },

  sections: [{ title: '销售商品', sheet: '销售信息', tax: 'SaleTax', notes: discountOf }],
  // A pick-up is paid by what the customer had here, so one row replaces the whole reckoning.
  settlement: doc =>
    isPickUp(doc)
      ? [['本次抵扣', pickedUp(doc)]]
      : [
          ['整单折扣', `${toNumber(doc.discountRate)}%`],
          ['整单优惠', doc.discountAmt, 'amount'],
          ['商品总额', doc.saleAmt, 'amount'],
          doc.depositAmt !== null && ['扣除定金', doc.depositAmt, 'amount'],
          ['结算账户', doc.accountName],
          ['其他费用', doc.otherFee, 'amount'],
          ['应收', doc.handleAmt, 'sum'],
          ['实收', doc.receiveAmt, 'sum'],
        ],
  balance: {
    // The customer's total is optional in the record. Only its absence hides the figure: a total
    // of 0 is still shown.
    figures(doc) {
      if (isPickUp(doc)) return []
      const ofBill: Figure = ['本单欠款', doc.openAmt, owes(doc)]
      return doc.totalReceviceAmt === undefined ? [ofBill] : [ofBill, ['累计欠款', doc.totalReceviceAmt]]
    },
    explained: [
      '商品总额 = 商品总计金额 - 优惠',
      '应收 = 商品总额 + 其他费用',
      '实收：本单实际收取的金额',
      '本单欠款 = 应收 - 实收 - 本单已核',
      '累计欠款 = 客户总计欠款 + 本单欠款',
    ],
  },
  groups: doc => ({
    送货信息:
      doc.sendName === null
        ? []
        : [
            ['联系人', doc.sendName],
            ['联系电话', doc.sendLinkPhone],
            ['送货地址', doc.sendAddress],
            ['送货时间', year(doc.sendDate)],
          ],
  }),

  bar: [print(saleSlip), { text: '分享', run: ({ doc }) => shareSale(doc) }],
  // A void sale can't be made void again, but it can still be copied.
  actions: doc => [
    doc.isWriteBack === 0 &&
      makeVoid<SavedSale>('sale.void', $appUrl.URL_Sale_WriteBack, {
        // A copy is no delivery of its order: written thus, the goods are sent twice.
        tells: ({ orderCode }) => orderCode !== null && '商品重新待发货，重开请到网店订单里发货',
      }),
    {
      text: '复制',
      right: 'sale.add',
      refuses: ({ doc }) => doc.offerCode !== null && '此单据为预售转销售，不能复制',
      // The copy page gets the whole record as data, not just an id.
      run: ({ doc }) => navigateTo('/pages/saleModule/sale/Copy', { data: doc }),
    },
  ],
  // Only a valid sale whose goods still wait can send them out; otherwise there is no next step.
  next: doc =>
    doc.isWriteBack === 0 && doc.outStatus === 0 && moveGoods('出库', $appUrl.URL_Sale_BatchOutStorage),
  changeRemark: {
    right: 'sale.change',
    url: $appUrl.URL_Sale_UpdateExtend,
  },
}
