import { may, type Right } from '@/common/session/permission'
import { toast } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'

/** The numbers by which the app and the service name every kind of record. */
const types = {
  Product: 100,
  Custom: 101,
  Supplier: 102,
  CustomReceive: 103,
  SupplierPay: 104,
  FinanceInCome: 105,
  FinanceExpenditure: 106,
  CustomCZ: 107,
  CustomJC: 108,
  SaleOffer: 200,
  Sale: 201,
  SaleReturn: 202,
  saleExcha: 250,
  BuyOffer: 300,
  Buy: 301,
  BuyReturn: 302,
  Inventory: 400,
  Assembly: 500,
  Assembly_Ori: 501,
  Assembly_New: 502,
  OutStorage: 600,
  InStorage: 700,
  /** Between money accounts. */
  TransCode: 800,
  /** Between warehouses. */
  Transfer: 850,
  AccountInit: 900,
  CustomInit: 901,
  CustomPreInit: 902,
  SupplierInit: 903,
  SupplierPreInit: 904,
  LabelPrint: 1000,
} as const

export type BusinessType = (typeof types)[keyof typeof types]

/**
 * Where a row of a flow leads: the document's detail page and the name under which it takes the id. Flows also tell
 * the two sides of a document apart, by numbers of their own (401 and 402 for a stocktaking).
 */
const details: Record<number, [page: string, id: string]> = {
  103: ['/pages/financeModule/customReceive/Detail', 'receiveId'],
  104: ['/pages/financeModule/supplierPay/Detail', 'payId'],
  105: ['/pages/financeModule/dayIncome/Detail', 'financeId'],
  106: ['/pages/financeModule/dayeExpenses/Detail', 'financeId'],
  200: ['/pages/saleModule/salePre/Detail', 'offerId'],
  201: ['/pages/saleModule/sale/Detail', 'saleId'],
  202: ['/pages/saleModule/saleReturn/Detail', 'returnId'],
  250: ['/pages/saleModule/saleExcha/Detail', 'exchaId'],
  300: ['/pages/stockModule/preOrder/Detail', 'offerId'],
  301: ['/pages/stockModule/purchaseOrder/Detail', 'buyId'],
  302: ['/pages/stockModule/purchaseReturnOrder/Detail', 'returnId'],
  400: ['/pages/stockModule/inventory/Detail', 'invtakId'],
  401: ['/pages/stockModule/inventory/Detail', 'invtakId'],
  402: ['/pages/stockModule/inventory/Detail', 'invtakId'],
  501: ['/pages/stockModule/assembly/Detail', 'assemblyId'],
  502: ['/pages/stockModule/assembly/Detail', 'assemblyId'],
  600: ['/pages/stockModule/otherOut/Detail', 'returnId'],
  700: ['/pages/stockModule/otherGo/Detail', 'returnId'],
  801: ['/pages/financeModule/transfer/List', 'returnId'],
  802: ['/pages/financeModule/transfer/List', 'returnId'],
  851: ['/pages/stockModule/transfer/Detail', 'returnId'],
  852: ['/pages/stockModule/transfer/Detail', 'returnId'],
}

/** Kinds that flows know by their two sides, or not at all. Their own lists open them. */
const wholes: typeof details = {
  107: ['/pages/marketModule/customCz/Detail', 'czId'],
  108: ['/pages/marketModule/customVisit/Detail', 'czId'],
  500: ['/pages/stockModule/assembly/Detail', 'assemblyId'],
  850: ['/pages/stockModule/transfer/Detail', 'returnId'],
}

/** Opens a document out of the list of its kind, or after it was saved. */
export function openDocument(type: BusinessType, id: string): void {
  const detail = wholes[type] ?? details[type]
  if (detail) void navigateTo(detail[0], { [detail[1]]: id })
}

export const $businessType = {
  ...types,

  /** Opens the document behind a row of a flow; kinds without a page of their own open nothing. */
  documentDetails(type: number, id: string, transferId = ''): void {
    const detail = details[type]
    if (!detail) return
    const [page, name] = detail
    const isAccountTransfer = type === 801 || type === 802
    void navigateTo(page, { [name]: isAccountTransfer ? transferId : id })
  },
}

/** The right to look at documents of a kind; kinds that are not here are for the main account alone. */
const viewRights: Record<number, Right> = {
  201: 'sale.see',
  202: 'saleReturn.see',
  250: 'exchange.see',
  301: 'buy.see',
  302: 'buyReturn.see',
  400: 'stocktaking.see',
  501: 'assembly.see',
  502: 'assembly.see',
  600: 'stockOut.see',
  700: 'stockIn.see',
  851: 'transfer.see',
  852: 'transfer.see',
}

/** The test before a row of a stock or points flow is opened; tells the user when he may not. */
export function mayViewDocument(type: number): boolean {
  const right = viewRights[type]
  const isAllowed = right ? may(right) : storage.get('isAdmin') === 1
  if (!isAllowed) toast('无查询该类单据权限！')
  return isAllowed
}
