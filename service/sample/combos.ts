/*
 * Saves the sample bundles through the same actions that the app uses. The table names goods by
 * keyword, and each keyword is turned into ids just before saving, so the goods have to exist by
 * then.
 */
import type { Act } from './act.ts'

type Part = [name: string, count: number, price?: number]

interface Combo {
  name: string
  remark: string
  /** Gifts are earned by the count of goods, or by their amount. */
  by: 'count' | 'amount'
  /** Only the tier that gives most, or every one that is reached. */
  gives: 'best' | 'every'
  goods: Part[]
  /**
   * `from` is a number of pieces or a sum of money, depending on `by`; all that follows it are the
   * gifts of that tier.
   */
  tiers: [from: number, ...gifts: Part[]][]
}

const combos: Combo[] = [
  {
    name: '夏日清凉组合',
    remark: 'T恤配饮用水，满5件送礼品袋，满10件送作业本',
    by: 'count',
    gives: 'best',
    goods: [
      ['纯棉圆领T恤', 2, 45],
      ['清岚饮用天然水 550ml', 0, 2.5],
    ],
    tiers: [
      [5, ['礼品袋 小号', 1]],
      [10, ['作业本 田字格', 3]],
    ],
  },
  {
    name: '换季满额赠',
    remark: '满200元送棉袜，满500元再送棒球帽',
    by: 'amount',
    gives: 'every',
    goods: [
      ['纯棉圆领T恤', 1, 49],
      ['连帽卫衣', 0, 109],
    ],
    tiers: [
      [200, ['中筒棉袜', 2]],
      [500, ['棒球帽', 1], ['气球 100只装', 1]],
    ],
  },
]

/** Two bundles with gifts, for customers who order ahead. */
export function comboChapter(act: Act): void {
  // Serves goods and gifts alike, so the count goes out under both names; gifts give no price and
  // get 0.
  const part = ([searchKey, count, comboPrice = 0]: Part) => {
    const [sku] = act<{ list: { skuId: string; unitId: string; relativePath: string }[] }>(
      'Product/PageQuerySKU',
      {
        searchKey,
      },
    ).list
    // A keyword that finds nothing throws here, before its bundle is saved.
    const { skuId, unitId: productUnitId, relativePath } = sku!
    return { relativePath, skuId, productUnitId, comboCount: count, giftCount: count, comboPrice }
  }
  combos.forEach(({ name, remark, by, gives, goods, tiers }, number) => {
    const productList = goods.map(part)
    // The index starts at 0, so the first bundle becomes TC0001.
    act('ProductCombo/ComboSave', {
      code: `TC${String(number + 1).padStart(4, '0')}`,
      name,
      remark,
      giftType: by === 'count' ? 1 : 2,
      giftRule: gives === 'best' ? 1 : 2,
      productList,
      imageUrl: productList[0]!.relativePath,
      giftList: tiers.map(([from, ...gifts]) => ({
        [by === 'count' ? 'giftCount' : 'giftAmount']: from,
        giftProductList: gifts.map(part),
      })),
    })
  })
}
