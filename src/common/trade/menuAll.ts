/*
 * Holds the app's functions as one table of grouped entries and cuts it down to what a user may
 * see. menuEvent compares the right of each entry, turned into a service code by codeOf, with the
 * user's permission codes. Its result goes into shortcuts, which looks up stored ids in it, so a
 * shortcut cannot show an entry that the menu hides. The table is shared by all callers and
 * nothing here changes it. Hiding an entry is a matter of display: the functions here do not guard
 * the page behind its url.
 */
import type { Component } from 'vue'
import {
  IconAlertTriangle,
  IconArchive,
  IconArrowsLeftRight,
  IconArrowsUpDown,
  IconBasket,
  IconBuildingStore,
  IconBuildingWarehouse,
  IconCashMinus,
  IconCashPlus,
  IconCategory,
  IconClipboardCheck,
  IconClipboardList,
  IconClipboardPlus,
  IconCoinYuan,
  IconCreditCard,
  IconCreditCardPay,
  IconCrown,
  IconExchange,
  IconFileCheck,
  IconFileInvoice,
  IconGift,
  IconMapPin,
  IconMedal,
  IconNotes,
  IconPackageExport,
  IconPackageImport,
  IconPackages,
  IconPuzzle,
  IconReceiptRefund,
  IconReceiptYuan,
  IconShoppingCart,
  IconStack2,
  IconTag,
  IconTransferIn,
  IconTransferOut,
  IconTrendingDown,
  IconTrendingUp,
  IconTruck,
  IconTruckDelivery,
  IconUsers,
  IconUsersGroup,
  IconWallet,
} from '@tabler/icons-vue'
import { codeOf, type Right } from '@/common/session/permission'

/** A function of the app, as menus and shortcuts show it. */
export interface MenuItem {
  /** Never changes: the company's shortcuts are stored as ids. */
  id: string
  title: string
  img: Component
  /** Class of the icon's colour, which tells the kind of work. */
  kind: 'is-sale' | 'is-buy' | 'is-stock' | 'is-money'
  url: string
  /** What a sub-account must be allowed to see the entry. */
  right: Right
}

/**
 * Takes the kind first and gives back a function for the remaining five values, so that the lines
 * of the table need not repeat their colour class.
 */
const entries =
  (kind: MenuItem['kind']) =>
  (id: string, title: string, img: Component, url: string, right: Right): MenuItem => ({
    id,
    title,
    img,
    kind,
    url,
    right,
  })
const sale = entries('is-sale')
const buy = entries('is-buy')
const stock = entries('is-stock')
const money = entries('is-money')

/**
 * The order here is the order in which entries come out, both of the groups and within them. Ids
 * must be unique, because shortcuts takes the first match. Several entries may hang on one right:
 * "custom.see" opens two in saleList and all of visitList, and "sale.add" opens both "1010" and
 * "1100".
 */
const menu = {
  orderList: [
    sale('0101', '我的网店', IconBuildingStore, '/pages/orderModule/myStore/List', 'shop.see'),
    sale('0102', '网店订单', IconShoppingCart, '/pages/orderModule/order/List', 'shop.see'),
    sale('0103', '微信用户', IconUsersGroup, '/pages/orderModule/weChatUser/List', 'shop.see'),
  ],
  saleList: [
    sale('1010', '零售开单', IconBasket, '/pages/saleModule/sale/Retail', 'sale.add'),
    sale('1030', '销售', IconReceiptYuan, '/pages/saleModule/sale/List', 'sale.see'),
    sale('1045', '换售', IconExchange, '/pages/saleModule/saleExcha/List', 'exchange.see'),
    sale('1050', '销售退货', IconReceiptRefund, '/pages/saleModule/saleReturn/List', 'saleReturn.see'),
    sale('1060', '客户', IconUsers, '/pages/saleModule/custom/List', 'custom.see'),
    sale('1070', '会员价', IconCrown, '/pages/saleModule/memPrice/List', 'custom.see'),
    sale('1090', '预售', IconClipboardList, '/pages/saleModule/salePre/List', 'saleOffer.see'),
    sale('1100', '销售开票', IconFileInvoice, '/pages/saleModule/saleInvoicing/List', 'sale.add'),
  ],
  visitList: [
    sale('1201', '拜访', IconMapPin, '/pages/visitModule/custom/List', 'custom.see'),
    sale('1202', '拜访记录', IconNotes, '/pages/visitModule/visit/List', 'custom.see'),
    sale('1203', '拜访标签', IconTag, '/pages/visitModule/tag/List', 'custom.see'),
  ],
  marketList: [
    sale('1310', '套餐', IconGift, '/pages/marketModule/combo/List', 'combo.see'),
    sale('1320', '储值', IconWallet, '/pages/marketModule/customCz/List', 'storedValue.see'),
    sale('1330', '寄存', IconArchive, '/pages/marketModule/customVisit/List', 'deposit.see'),
    sale('1340', '积分', IconMedal, '/pages/marketModule/integral/List', 'points.see'),
  ],
  buyList: [
    buy('2020', '进货', IconPackageImport, '/pages/stockModule/purchaseOrder/List', 'buy.see'),
    buy(
      '2040',
      '进货退货',
      IconPackageExport,
      '/pages/stockModule/purchaseReturnOrder/List',
      'buyReturn.see',
    ),
    buy('2050', '供应商', IconTruck, '/pages/stockModule/supplier/List', 'supplier.see'),
    buy('2070', '预购', IconClipboardPlus, '/pages/stockModule/preOrder/List', 'buyOffer.see'),
    buy('2080', '进货开票', IconFileInvoice, '/pages/stockModule/buyInvoicing/List', 'buy.add'),
  ],
  stockList: [
    stock('3010', '查库存', IconBuildingWarehouse, '/pages/stockModule/warehouseQuery/List', 'stock.see'),
    stock('3020', '预警', IconAlertTriangle, '/pages/stockModule/warehouseWarn/List', 'stockWarning.see'),
    stock('3030', '其他出库', IconTransferOut, '/pages/stockModule/otherOut/List', 'stockOut.see'),
    stock('3040', '其他入库', IconTransferIn, '/pages/stockModule/otherGo/List', 'stockIn.see'),
    stock('3050', '出入类型', IconCategory, '/pages/stockModule/otherType/List', 'storageType.see'),
    stock('3060', '盘点', IconClipboardCheck, '/pages/stockModule/inventory/List', 'stocktaking.see'),
    stock('3070', '组装拆卸', IconPuzzle, '/pages/stockModule/assembly/List', 'assembly.see'),
    stock('3075', '调拨', IconTruckDelivery, '/pages/stockModule/transfer/List', 'transfer.see'),
    stock('3080', '仓库', IconPackages, '/pages/stockModule/warehouse/List', 'warehouse.see'),
    stock('3090', '库位', IconStack2, '/pages/stockModule/warehouseLocation/SkuList', 'warehouse.see'),
  ],
  arrearsList: [
    money('4010', '应收', IconCashPlus, '/pages/financeModule/customReceivable/List', 'receivable.see'),
    money('4020', '应付', IconCashMinus, '/pages/financeModule/supplierHandle/List', 'payable.see'),
    money('4030', '客户对账', IconFileCheck, '/pages/financeModule/customBill/List', 'receivable.see'),
  ],
  payList: [
    money('4060', '收款', IconCoinYuan, '/pages/financeModule/customReceive/List', 'receipt.see'),
    money('4080', '付款', IconCreditCardPay, '/pages/financeModule/supplierPay/List', 'payment.see'),
  ],
  dayList: [
    money('4090', '收入', IconTrendingUp, '/pages/financeModule/dayIncome/List', 'income.see'),
    money('4100', '支出', IconTrendingDown, '/pages/financeModule/dayeExpenses/List', 'expense.see'),
  ],
  otherList: [
    money('4110', '资金流', IconArrowsUpDown, '/pages/financeModule/cashFlow/FlowList', 'cashFlow.see'),
    money('4120', '账户', IconCreditCard, '/pages/financeModule/account/List', 'account.see'),
    money('4130', '转账', IconArrowsLeftRight, '/pages/financeModule/transfer/List', 'account.see'),
  ],
}

/**
 * The keys are taken from the table itself, so a group added there fails to compile until
 * menuTitles names it too.
 */
export type Menu = Record<keyof typeof menu, MenuItem[]>

/** The groups in the order in which menus show them. */
export const menuTitles: Record<keyof Menu, string> = {
  orderList: '订货',
  saleList: '销售',
  visitList: '访销',
  marketList: '营销',
  buyList: '进货',
  stockList: '库存',
  arrearsList: '应收应付',
  payList: '收付款',
  dayList: '日常收支',
  otherList: '其他',
}

/**
 * The two ways to the entries: the whole table, or the part that a user's codes open.
 */
export const $menuAll = {
  menu: menu as Menu,

  /** What the user may see of the menu; nothing at all for whoever holds no permission. */
  menuEvent(isAdmin: number | undefined, permission: string[] = []): Menu | undefined {
    // This hands out the shared table and not a copy, so a caller that sorted or changed it would
    // change the menu for everyone after.
    if (isAdmin === 1) return menu
    // An empty list gives undefined, while a list whose codes match nothing gives an object with
    // every group empty. Callers have to reckon with both. An isAdmin of undefined counts as a
    // sub-account and ends up here or at the filter.
    if (!permission.length) return
    // With ["10002A"], "sale.add" becomes "10002A" and its two entries stay, but "sale.see"
    // becomes "10002V" and is left out: the right to add does not bring the right to see. Groups
    // keep their key even when no entry is left.
    const groups = Object.entries(menu).map(([key, items]) => [
      key,
      items.filter(({ right }) => permission.includes(codeOf(right))),
    ])
    // Object.fromEntries forgets which keys it was given; the cast holds because they come
    // straight from the table, none dropped.
    return Object.fromEntries(groups) as Menu
  },
}

/** The entries behind a stored shortcut list such as "1010;1030", in its order; unknown and hidden ones are left out. */
export function shortcuts(visible: Menu | undefined, stored: string): MenuItem[] {
  // Without a menu this is an empty list, so each stored id is then left out.
  const items = Object.values(visible ?? {}).flat()
  // Going through the stored ids, and not through the entries, is what keeps the user's order. An
  // id that finds nothing yields an empty list, which flatMap removes; so does the empty piece
  // after a closing ";" or from an empty string. An id stored twice gives its entry twice.
  return stored.split(';').flatMap(id => items.find(item => item.id === id) ?? [])
}
