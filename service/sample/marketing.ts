/*
 * Gives three product classes their points, and later enters what customers paid or left in
 * advance, the sales that draw on it, and points handed out and exchanged. The two exported
 * functions are separate steps: pointRules needs only the classes, while marketingChapter also
 * needs customers, goods, a warehouse and an account. Ids are found by name through act, and a
 * name without a match makes the run throw.
 */
import { now } from '../time.ts'
import { dayAgo } from './arrivals.ts'
import type { Act } from './act.ts'

interface ClassNode {
  classId: string
  className: string
}

/** The classes whose goods earn points, by what lies above them. */
const earning: [parent: string, className: string, points: number][] = [
  ['日化用品', '纸品家清', 1],
  ['家居百货', '厨具餐具', 2],
  ['文具玩具', '学生文具', 0.5],
]

/** Before the first sale: it earns by the rule of its day. */
export function pointRules(act: Act): void {
  const below = ({ classId: targetNodeClassId }: ClassNode) =>
    act<ClassNode[]>('ProductClass/SubNodeQuery', { targetNodeClassId })
  const named = (nodes: ClassNode[], name: string) => nodes.find(({ className }) => className === name)!
  // Classes are reached level by level from the root. The found node is spread into UpdateNode, so
  // its id and name go along with the points.
  const tops = below(act<ClassNode>('ProductClass/RootQuery'))
  for (const [parent, className, points] of earning)
    act('ProductClass/UpdateNode', { ...named(below(named(tops, parent)), className), points })
}

type Part = [goods: string, count: number]

/** What a customer paid ahead, or with goods alone left here, and what he has fetched since. */
interface Stored {
  daysAgo: number
  customer: string
  project: string
  receive: number
  /** What came on top of the money. */
  discount?: number
  goods?: Part[]
  /**
   * Decides two codes at once: czType 2 instead of 1 for the entry, and saleType 3 instead of 2
   * for each pickup.
   */
  isDeposit?: true
  /**
   * One entry per visit: the day first, then any number of goods with their counts.
   */
  picked?: [daysAgo: number, ...goods: Part[]][]
  isVoid?: true
  remark?: string
}

/**
 * Pickups should stay within what was stored. In the first entry 40 × 4.5 plus 30 × 5 is 330,
 * exactly the 300 paid and the 30 on top; of the 120 packs left by 绿荫物业管理处, 48 are fetched and 72
 * remain.
 */
const stored: Stored[] = [
  {
    daysAgo: 70,
    customer: '百姓烟酒店',
    project: '充300送30',
    receive: 300,
    discount: 30,
    picked: [[52, ['柔棉抽纸 100抽', 40], ['礼品袋 小号', 30]]],
  },
  {
    daysAgo: 41,
    customer: '江畔人家',
    project: '充1000送100',
    receive: 1000,
    discount: 100,
    picked: [
      [33, ['柔棉抽纸 130抽', 36]],
      [12, ['柔棉卷纸', 60], ['礼品袋 大号', 20]],
    ],
    remark: '老板娘本人来取',
  },
  {
    daysAgo: 24,
    customer: '实验小学食堂',
    project: '文具专用',
    receive: 200,
    goods: [['作业本 田字格', 100]],
    picked: [[15, ['作业本 田字格', 40]]],
  },
  {
    daysAgo: 18,
    customer: '柠檬树饮品',
    project: '充300送30',
    receive: 300,
    isVoid: true,
    remark: '客户改为月结',
  },
  { daysAgo: 6, customer: '柠檬树饮品', project: '充500送50', receive: 500, discount: 50 },
  {
    daysAgo: 45,
    customer: '绿荫物业管理处',
    project: '抽纸寄存',
    receive: 540,
    isDeposit: true,
    goods: [['柔棉抽纸 100抽', 120]],
    picked: [
      [30, ['柔棉抽纸 100抽', 24]],
      [9, ['柔棉抽纸 100抽', 24]],
    ],
  },
  {
    daysAgo: 27,
    customer: '贝贝乐母婴',
    project: '六一礼品',
    receive: 300,
    isDeposit: true,
    goods: [['礼品袋 中号', 60]],
    picked: [[20, ['礼品袋 中号', 60]]],
  },
  {
    daysAgo: 4,
    customer: '实验小学食堂',
    project: '开学文具',
    receive: 380,
    discount: 20,
    isDeposit: true,
    remark: '九月初分批来取',
    goods: [
      ['作业本 拼音', 100],
      ['作业本 数学', 100],
    ],
  },
]

/** Money and goods that customers have here, with their sales out of it, and what some got for their points. */
export function marketingChapter(act: Act): void {
  // Takes the first hit without checking for others, so search words have to be specific enough,
  // such as "柔棉抽纸 100抽" with its size.
  const first = <T>(path: string, body = {}) => act<{ list: T[] }>(path, body).list[0]!
  const { warehouseId } = first<{ warehouseId: string }>('Warehouse/PageQuery')
  const { accountId } = first<{ accountId: string }>('Account/PageQuery')
  const customIdOf = (searchKey: string) =>
    first<{ customId: string }>('Custom/PageQuery', { searchKey }).customId
  // Serves both the stored goods and the sales, which is why the count appears as limitCount and
  // saleCount, and the price as price and salePrice.
  const lineOf = ([searchKey, count]: Part) => {
    const { productId, productName, skuId, unitId, salePrice } = first<Record<string, string & number>>(
      'Product/PageQuerySKU',
      { searchKey, isDel: 0 },
    )
    // Rounded to cents, since a price times a count can leave a binary fraction.
    const saleAmt = Math.round(salePrice! * count * 100) / 100
    return {
      productId,
      productName,
      skuId,
      productUnitId: unitId,
      limitCount: count,
      price: salePrice,
      saleCount: count,
      salePrice,
      saleAmt,
    }
  }

  // What is not named here collects in money, namely receive, discount and remark, and is passed
  // to Save unchanged. A new field of Stored would go along too unless it is taken out.
  for (const { daysAgo, customer, project, goods = [], picked = [], isDeposit, isVoid, ...money } of stored) {
    const customId = customIdOf(customer)
    const czId = act<string>('CustomCz/Save', {
      ...money,
      customId,
      accountId,
      projectName: project,
      czType: isDeposit ? 2 : 1,
      discountType: money.discount ? 1 : 0,
      busiDate: now(dayAgo(daysAgo)),
      sysCustomCzDetailExtendList: goods.map(lineOf),
    })
    // The inner daysAgo hides the outer one, so each sale bears its own day. Sales carry no czId,
    // only the customer and the saleType, and have to come after the entry they draw on.
    for (const [daysAgo, ...parts] of picked)
      act('Sale/Save', {
        customId,
        warehouseId,
        saleType: isDeposit ? 3 : 2,
        outStatus: 1,
        saleDate: now(dayAgo(daysAgo)),
        sysSaleDetailList: parts.map(lineOf),
      })
    if (isVoid) act('CustomCz/WriteBack', { czId })
  }

  // Must precede the exchanges: the 200 points alone cover the 150 and the 100 taken below.
  act('CustomPoint/BatchSetInitPoints', {
    customInitPointsArrays: ['江畔人家', '福满楼大酒店'].map(name => ({
      customId: customIdOf(name),
      initPoints: 200,
    })),
  })
  for (const [name, subPoints, remark] of [
    ['江畔人家', 150, '保温杯一个'],
    ['福满楼大酒店', 100, '雨伞两把'],
  ])
    act('CustomPoint/SaveExchange', { customId: customIdOf(String(name)), subPoints, remark })
}
