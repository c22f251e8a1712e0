/**
 * Every kind of record that the app and the service know by a number: what its own numbers begin with, if it has any, what
 * flows of goods call it, and what flows of money call it where that is another word. The two sides of a document have
 * numbers of their own there.
 */
const records = {
  product: { type: 100, prefix: 'SP', name: '期初库存' },
  custom: { type: 101, prefix: 'KH' },
  supplier: { type: 102, prefix: 'GYS' },

  receipt: { type: 103, prefix: 'SK', name: '收款', entry: '收款单' },
  payment: { type: 104, prefix: 'FK', name: '付款', entry: '付款单' },
  income: { type: 105, prefix: 'SR', name: '收入', entry: '日常收入' },
  expense: { type: 106, prefix: 'ZC', name: '支出', entry: '日常支出' },
  /** Money, or goods, that a customer leaves here and draws on later. */
  storedValue: { type: 107, prefix: 'CZ', name: '储值' },
  deposit: { type: 108, prefix: 'JC', name: '寄存' },
  pointsExchange: { type: 109 },

  salePreOrder: { type: 200, prefix: 'YS', name: '预售', entry: '预售单' },
  sale: { type: 201, prefix: 'XS', name: '销售', entry: '销售单' },
  saleReturn: { type: 202, prefix: 'XT', name: '销售退货' },
  shopOrder: { type: 210, prefix: 'DD' },
  exchange: { type: 250, prefix: 'HH', name: '换售', entry: '销售换货' },
  purchasePreOrder: { type: 300, prefix: 'YG', name: '预购', entry: '预购单' },
  purchase: { type: 301, prefix: 'JH', name: '进货', entry: '进货单' },
  purchaseReturn: { type: 302, prefix: 'JT', name: '进货退货' },

  stocktaking: { type: 400, prefix: 'PD', name: '盘点' },
  foundGoods: { type: 401, name: '盘盈' },
  lostGoods: { type: 402, name: '盘亏' },
  assembly: { type: 500, prefix: 'ZZ', name: '组装拆卸' },
  assemblyOut: { type: 501, name: '组装拆卸出库' },
  assemblyIn: { type: 502, name: '组装拆卸入库' },
  stockOut: { type: 600, prefix: 'CK', name: '其他出库' },
  stockIn: { type: 700, prefix: 'RK', name: '其他入库' },
  accountTransfer: { type: 800, prefix: 'ZH', name: '转账' },
  moneyOut: { type: 801, name: '转出', entry: '账户转出' },
  moneyIn: { type: 802, name: '转入', entry: '账户转入' },
  transfer: { type: 850, prefix: 'DB', name: '调拨', entry: '调拨单' },
  transferOut: { type: 851, name: '调拨出库' },
  transferIn: { type: 852, name: '调拨入库' },

  /** What an account, a customer or a supplier began with. */
  accountOpening: { type: 900, name: '账户期初', entry: '期初余额' },
  customDebt: { type: 901, name: '客户期初欠款', entry: '期初应收' },
  customAdvance: { type: 902, name: '客户期初预收', entry: '期初预收' },
  supplierDebt: { type: 903, name: '供应商期初欠款', entry: '期初应付' },
  supplierAdvance: { type: 904, name: '供应商期初预付', entry: '期初预付' },
} as const

/** The number of each kind: `types.sale` is 201. */
export const types = Object.fromEntries(
  Object.entries(records).map(([name, { type }]) => [name, type]),
) as Record<keyof typeof records, number>

interface Words {
  type: number
  prefix?: string
  name?: string
  entry?: string
}
const words = new Map<number, Words>(Object.values<Words>(records).map(record => [record.type, record]))

export const prefixOf = (type: number) => words.get(type)?.prefix

/** What flows of goods call it. */
export const nameOf = (type: number) => words.get(type)?.name ?? ''

/** What flows of money call their entries, by number. */
export const entryNames = [...words.values()].map(
  ({ type, name = '', entry = name }) => [type, entry] as const,
)
