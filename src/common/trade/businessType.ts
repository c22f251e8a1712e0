import { may, type Right } from '@/common/session/permission'
import { toast } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'

interface Kind {
  /** The app and the service name every kind of record by it. */
  number: number
  /** Its detail page, and the name under which that takes the id. */
  page?: string
  id?: string
  /** Whoever may see it opens it from a flow of goods or points; without this only the main account does. */
  sees?: Right
  /** Flows know it by its two sides, or not at all: its own list opens it. */
  isWhole?: true
}

const stocktaking = { page: '/pages/stockModule/inventory/Detail', id: 'invtakId' } as const
const assembly = { page: '/pages/stockModule/assembly/Detail', id: 'assemblyId' } as const
const accountTransfer = { page: '/pages/financeModule/transfer/List', id: 'returnId' } as const
const transfer = { page: '/pages/stockModule/transfer/Detail', id: 'returnId' } as const

const kinds = {
  Product: { number: 100 },
  Custom: { number: 101 },
  Supplier: { number: 102 },

  CustomReceive: { number: 103, page: '/pages/financeModule/customReceive/Detail', id: 'receiveId' },
  SupplierPay: { number: 104, page: '/pages/financeModule/supplierPay/Detail', id: 'payId' },
  FinanceInCome: { number: 105, page: '/pages/financeModule/dayIncome/Detail', id: 'financeId' },
  FinanceExpenditure: { number: 106, page: '/pages/financeModule/dayeExpenses/Detail', id: 'financeId' },
  CustomCZ: { number: 107, page: '/pages/marketModule/customCz/Detail', id: 'czId', isWhole: true },
  CustomJC: { number: 108, page: '/pages/marketModule/customVisit/Detail', id: 'czId', isWhole: true },
  PointsExchange: { number: 109 },

  SaleOffer: { number: 200, page: '/pages/saleModule/salePre/Detail', id: 'offerId' },
  Sale: { number: 201, page: '/pages/saleModule/sale/Detail', id: 'saleId', sees: 'sale.see' },
  SaleReturn: {
    number: 202,
    page: '/pages/saleModule/saleReturn/Detail',
    id: 'returnId',
    sees: 'saleReturn.see',
  },
  saleExcha: { number: 250, page: '/pages/saleModule/saleExcha/Detail', id: 'exchaId', sees: 'exchange.see' },
  BuyOffer: { number: 300, page: '/pages/stockModule/preOrder/Detail', id: 'offerId' },
  Buy: { number: 301, page: '/pages/stockModule/purchaseOrder/Detail', id: 'buyId', sees: 'buy.see' },
  BuyReturn: {
    number: 302,
    page: '/pages/stockModule/purchaseReturnOrder/Detail',
    id: 'returnId',
    sees: 'buyReturn.see',
  },

  Inventory: { number: 400, ...stocktaking, sees: 'stocktaking.see' },
  Inventory_Found: { number: 401, ...stocktaking },
  Inventory_Lost: { number: 402, ...stocktaking },
  Assembly: { number: 500, ...assembly, isWhole: true },
  Assembly_Ori: { number: 501, ...assembly, sees: 'assembly.see' },
  Assembly_New: { number: 502, ...assembly, sees: 'assembly.see' },
  OutStorage: {
    number: 600,
    page: '/pages/stockModule/otherOut/Detail',
    id: 'returnId',
    sees: 'stockOut.see',
  },
  InStorage: { number: 700, page: '/pages/stockModule/otherGo/Detail', id: 'returnId', sees: 'stockIn.see' },
  /** Between money accounts. */
  TransCode: { number: 800, ...accountTransfer, isWhole: true },
  TransCode_Out: { number: 801, ...accountTransfer },
  TransCode_In: { number: 802, ...accountTransfer },
  /** Between warehouses. */
  Transfer: { number: 850, ...transfer, isWhole: true },
  Transfer_Out: { number: 851, ...transfer, sees: 'transfer.see' },
  Transfer_In: { number: 852, ...transfer, sees: 'transfer.see' },

  AccountInit: { number: 900 },
  CustomInit: { number: 901 },
  CustomPreInit: { number: 902 },
  SupplierInit: { number: 903 },
  SupplierPreInit: { number: 904 },
  LabelPrint: { number: 1000 },
} as const satisfies Record<string, Kind>

type Kinds = typeof kinds
type Numbers = { readonly [Name in keyof Kinds]: Kinds[Name]['number'] }
export type BusinessType = Numbers[keyof Numbers]

const byNumber = new Map<number, Kind>(Object.values(kinds).map(kind => [kind.number, kind]))

/** Opens a document out of the list of its kind, or in place of the form on which it was written. */
export function openDocument(type: BusinessType, documentId: string, open = navigateTo): void {
  const { page, id } = byNumber.get(type) ?? {}
  if (page && id) void open(page, { [id]: documentId })
}

export const $businessType = {
  ...(Object.fromEntries(Object.entries(kinds).map(([name, { number }]) => [name, number])) as Numbers),

  /** Opens the document behind a row of a flow; kinds without a page of their own open nothing. */
  documentDetails(type: number, id: string, transferId = ''): void {
    const isAccountTransfer = type === kinds.TransCode_Out.number || type === kinds.TransCode_In.number
    if (!byNumber.get(type)?.isWhole) openDocument(type as BusinessType, isAccountTransfer ? transferId : id)
  },
}

/** The test before a row of a stock or points flow is opened; tells the user when he may not. */
export function mayViewDocument(type: number): boolean {
  const right = byNumber.get(type)?.sees
  const isAllowed = right ? may(right) : storage.get('isAdmin') === 1
  if (!isAllowed) toast('无查询该类单据权限！')
  return isAllowed
}
