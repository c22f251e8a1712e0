/** The letter of each position in a role's flags: view, add, edit, void, print, export, import, approve. */
export const letters = 'VAMWPOISYJ'

/** What roles can be granted: each entry's code, its name, and the actions that the app asks a right for. */
const modules: Record<string, [code: string, name: string, actions: string][]> = {
  网店: [['01000', '我的网店', 'V']],
  销售: [
    ['10001', '预售', 'VAMWS'],
    ['10002', '销售', 'VAMW'],
    ['10003', '销售退货', 'VAW'],
    ['10007', '换售', 'VAW'],
    ['10005', '客户', 'VAMW'],
  ],
  商品: [
    ['20002', '商品', 'VAM'],
    ['20003', '快速改价', 'V'],
    ['20004', '成本价', 'V'],
    ['20005', '单位', 'V'],
  ],
  进货: [
    ['30001', '预购', 'VAMWS'],
    ['30002', '进货', 'VAW'],
    ['30003', '进货退货', 'VAW'],
    ['30005', '供应商', 'VAMW'],
  ],
  库存: [
    ['30006', '查库存', 'V'],
    ['30016', '预警', 'V'],
    ['30007', '盘点', 'VAW'],
    ['30008', '组装拆卸', 'VAW'],
    ['30009', '其他出库', 'VAW'],
    ['30010', '其他入库', 'VAW'],
    ['30011', '出入类型', 'V'],
    ['30012', '仓库、库位', 'VAMW'],
    ['30013', '调拨', 'VAW'],
  ],
  财务: [
    ['40001', '应收、客户对账', 'V'],
    ['40002', '应付', 'V'],
    ['40003', '收款', 'VAW'],
    ['40004', '付款', 'VAW'],
    ['40005', '日常收入', 'VAW'],
    ['40006', '日常支出', 'VAW'],
    ['40008', '资金流', 'V'],
    ['40009', '账户、转账', 'VAMW'],
  ],
  报表: [
    ['50001', '销售报表', 'V'],
    ['50002', '进货报表', 'V'],
    ['50003', '利润、进销存、日报', 'V'],
    ['50005', '业绩', 'V'],
  ],
  营销: [
    ['60001', '套餐', 'V'],
    ['60002', '储值', 'VW'],
    ['60003', '寄存', 'VW'],
    ['60004', '积分', 'VAM'],
  ],
}

/** "VA" as flags by position: "1100000000". */
export const flagsOf = (actions: string) =>
  [...letters].map(letter => (actions.includes(letter) ? '1' : '0')).join('')

/** The modules with their entries as the role editor lists them; `authStr` holds the flags on offer. */
export const menuModules = Object.entries(modules).map(([menuDesc, entries]) => ({
  menuDesc,
  entries: entries.map(([menuId, name, actions]) => ({ menuId, menuDesc: name, authStr: flagsOf(actions) })),
}))
