/** The letter of each position in a role's flags: view, add, edit, void, print, export, import, approve. */
export const letters = 'VAMWPOISYJ'

/** What the app asks a right for, and the letter that stands for it. */
const acts = { see: 'V', add: 'A', change: 'M', void: 'W', approve: 'S' }

/** What roles can be granted: each entry's number, its name, and the letters of what can be allowed there. */
const modules = {
  网店: {
    shop: ['01000', '我的网店', 'V'],
  },
  销售: {
    saleOffer: ['10001', '预售', 'VAMWS'],
    sale: ['10002', '销售', 'VAMW'],
    saleReturn: ['10003', '销售退货', 'VAW'],
    exchange: ['10007', '换售', 'VAW'],
    custom: ['10005', '客户', 'VAMW'],
  },
  商品: {
    product: ['20002', '商品', 'VAM'],
    prices: ['20003', '快速改价', 'V'],
    costPrice: ['20004', '成本价', 'V'],
    unit: ['20005', '单位', 'V'],
  },
  进货: {
    buyOffer: ['30001', '预购', 'VAMWS'],
    buy: ['30002', '进货', 'VAW'],
    buyReturn: ['30003', '进货退货', 'VAW'],
    supplier: ['30005', '供应商', 'VAMW'],
  },
  库存: {
    stock: ['30006', '查库存', 'V'],
    stockWarning: ['30016', '预警', 'V'],
    stocktaking: ['30007', '盘点', 'VAW'],
    assembly: ['30008', '组装拆卸', 'VAW'],
    stockOut: ['30009', '其他出库', 'VAW'],
    stockIn: ['30010', '其他入库', 'VAW'],
    storageType: ['30011', '出入类型', 'V'],
    warehouse: ['30012', '仓库、库位', 'VAMW'],
    transfer: ['30013', '调拨', 'VAW'],
  },
  财务: {
    receivable: ['40001', '应收、客户对账', 'V'],
    payable: ['40002', '应付', 'V'],
    receipt: ['40003', '收款', 'VAW'],
    payment: ['40004', '付款', 'VAW'],
    income: ['40005', '日常收入', 'VAW'],
    expense: ['40006', '日常支出', 'VAW'],
    cashFlow: ['40008', '资金流', 'V'],
    account: ['40009', '账户、转账', 'VAMW'],
  },
  报表: {
    saleReport: ['50001', '销售报表', 'V'],
    buyReport: ['50002', '进货报表', 'V'],
    profitReport: ['50003', '利润、进销存、日报', 'V'],
    performance: ['50005', '业绩', 'V'],
  },
  营销: {
    combo: ['60001', '套餐', 'V'],
    storedValue: ['60002', '储值', 'VW'],
    deposit: ['60003', '寄存', 'VW'],
    points: ['60004', '积分', 'VAM'],
  },
} satisfies Record<string, Record<string, [number: string, name: string, letters: string]>>

type Module = keyof typeof modules

/** An entry of the menu, by the name that the code calls it. */
export type Menu = { [Name in Module]: keyof (typeof modules)[Name] }[Module]

/** The right to do something with an entry: "sale.add". */
export type Right = `${Menu}.${keyof typeof acts}`

const numbers = Object.fromEntries(
  Object.values(modules).flatMap(entries =>
    Object.entries(entries).map(([menu, [number]]) => [menu, number]),
  ),
) as Record<Menu, string>

/** All entries of a module. */
export const entriesOf = (module: Module) => Object.keys(modules[module]) as Menu[]

/** The number under which an entry is granted, and known to the app. */
export const numberOf = (menu: Menu) => numbers[menu]

/** A right as roles hold it: "10002A". */
export function codeOf(right: Right): string {
  const [menu, act] = right.split('.') as [Menu, keyof typeof acts]
  return numbers[menu] + acts[act]
}

/** "VA" as flags by position: "1100000000". */
export const flagsOf = (actions: string) =>
  [...letters].map(letter => (actions.includes(letter) ? '1' : '0')).join('')

/** The modules with their entries as the role editor lists them; `authStr` holds the flags on offer. */
export const menuModules = Object.entries(modules).map(([menuDesc, entries]) => ({
  menuDesc,
  entries: Object.values(entries).map(([menuId, name, actions]) => ({
    menuId,
    menuDesc: name,
    authStr: flagsOf(actions),
  })),
}))
