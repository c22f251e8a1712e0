/**
 * What a company can set, by name: the pages that change settings and the code that obeys them read this one list.
 * A setting is a record of its own under its name, or one of the "0,1,0" flags that share a record.
 */
export interface Setting {
  title: string
  help?: string
  /** The record and the place in it, for those that share one. */
  shares?: [record: keyof typeof flagRecords, place: number]
  /** On, it holds a rate in percent. */
  rate?: true
  /** One of these in place of on and off. */
  options?: Option[]
  /** What holds until one is chosen; the option "0", where nothing is said. */
  unset?: string
  /** Chosen on the computer; the phone only tells it, after this caption. */
  told?: string
}

interface Option {
  value: string
  text: string
  /** What a choice that was taken is called. */
  taken?: string
}

/**
 * Records that hold several settings: the name they are made with, how many places they begin with, and whether the
 * record itself counts as on whatever stands in it; elsewhere it says which way the last switch went.
 */
export const flagRecords = {
  setSaleBillSeting: { name: '销售单功能', places: 15, isAlwaysOn: true },
  setFinance: { name: '财务设置', places: 2, isAlwaysOn: false },
  setExamine: { name: '功能设置', places: 6, isAlwaysOn: false },
}

type More = Pick<Setting, 'rate' | 'options' | 'unset' | 'told'>
const own = (title: string, help?: string, more?: More): Setting => ({ title, help, ...more })
const inRecord =
  (record: keyof typeof flagRecords) =>
  (place: number, title: string, help?: string, more?: More): Setting => ({
    title,
    help,
    shares: [record, place],
    ...more,
  })
const onSales = inRecord('setSaleBillSeting')
const ofFinance = inRecord('setFinance')
const ofFunctions = inRecord('setExamine')

const numbered = (...texts: string[]) => texts.map((text, position) => ({ value: String(position), text }))
const decimals = { options: numbered('2位数', '3位数', '4位数') }

export const companySettings = {
  /** Sales carry tax; the value is the rate that lines begin with, in percent. */
  SaleTax: own('销售税率', '开启后，销售单据支持税率税额', { rate: true }),
  SalePaid: own('默认实收', '开启后，销售单自动代入应收额为实收额'),
  ShowResults: own('跳转成功页面', '开启后，销售单保存后跳转至成功页'),

  SaleDelivery: onSales(0, '默认送货', '开启后，销售默认送货'),
  SaleInvoice: onSales(1, '默认开票', '开启后，销售默认需开票'),
  SalePrint: onSales(2, '默认打印', '开启后，销售默认保存并打印(仅电脑端)'),
  SaleStockOut: onSales(3, '默认出库', '开启后，销售默认保存并出库(仅电脑端)'),
  MergedPrint: onSales(4, '合并打印', '开启后，销售多规格商品合并一行打印(仅电脑端或云打印)'),
  UnitsPrint: onSales(5, '主副单位', '开启后，销售主副单位打印(仅电脑端或云打印)'),
  SaleClasses: onSales(6, '商品分类', '开启后，销售展示商品分类(仅电脑端)'),
  /** Who owes beyond his credit terms is not sold to. */
  CustomCredit: onSales(7, '客户账期', '开启后，按客户账期设置，禁止开单'),
  /** On: the last price is shown, and not taken over. */
  KeepsListPrice: onSales(8, '价格记忆', '开启后，关闭自动代入上次售价'),
  LineDiscount: onSales(9, '单行折扣', '开启后，销售启用单行商品折扣！'),
  GoodsSearch: onSales(10, '搜索商品方式', undefined, {
    options: numbered('默认', '拼音编码', '商品名称', '商品编号', '商品条码', '商品规格'),
    told: '当前搜索方式：',
  }),
  SaleExpress: onSales(11, '默认快递', '开启后，销售默认快递信息及快递费(仅电脑端)'),

  /** Purchases carry tax; the value is the rate. */
  BuyTax: own('进货税率', '开启后，进货单据支持商品收取税金', { rate: true }),
  BuyPay: own('进货实付', '开启后，进货单自动代入实付金额'),

  Batch: own('保质期批次', '开启后，支持商品保质期批次管理'),
  Serial: own('序列号', '开启后，支持商品序列号管理'),
  MultiCode: own('一品多码', '开启后，支持多规格子商品独立条码/编码'),

  /** More may leave stock than is there. */
  LoseInvertory: own('负库存', '开启后，支持零库存销售,慎重开启'),

  /** Receipts are written off against single sales, payments against single purchases. */
  SaleWriteOff: ofFinance(0, '销售核销', '开启后，支持销售欠款单据核销'),
  BuyWriteOff: ofFinance(1, '进货核销', '开启后，支持进货欠款单据核销'),

  /** Pre-orders name who has to approve them. */
  SaleApproval: ofFunctions(0, '预售单指定审核人', '开启后，预售单指定多级审核人'),
  BuyApproval: ofFunctions(1, '预购单指定审核人', '开启后，预购单指定多级审核人'),
  Locations: ofFunctions(2, '开启库位', '开启后，维护商品库位，单据记录库位信息'),
  CountDecimals: ofFunctions(3, '数量小数位数', '选择后，全局商品数量的小数位数(仅电脑端)', decimals),
  AmountDecimals: ofFunctions(4, '金额小数位数', '选择后，全局金额支持的小数位数(仅电脑端)', decimals),
  LineWarehouses: ofFunctions(5, '开启销售多仓', '开启后，销售单支持单行商品选择仓库(仅电脑端)'),

  /** With both, each print asks. */
  printDefault: own('默认打印方式', undefined, {
    options: [
      { value: '0', text: '蓝牙', taken: '蓝牙打印' },
      { value: '1', text: '云打印' },
      { value: '2', text: '蓝牙及云打印' },
    ],
  }),
  receiptSize: own('小票尺寸', undefined, {
    options: ['110mm', '80mm', '58mm'].map(value => ({ value, text: value })),
    unset: '80mm',
  }),
} satisfies Record<string, Setting>

export type SettingName = keyof typeof companySettings

/** Records of the company that are no settings of the list: hidden fields of the sale form, first steps, shortcuts. */
type OtherRecord = 'Sale' | 'Novice' | 'Menu'
export type RecordCode = SettingName | keyof typeof flagRecords | OtherRecord

export const settingOf = (name: SettingName): Setting => companySettings[name]
