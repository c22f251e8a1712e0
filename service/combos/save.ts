/*
 * Stores a combo as one `Combo` row, a `ComboTier` row for each tier, and `ComboGoods` rows for
 * goods and gifts alike. `saveCombo` checks and inserts the head first, then runs the inner `add`
 * once for the goods and once more for each tier's gifts. What tells the rows apart is `giftId`:
 * null marks goods that have to be taken, and any other value ties a gift to the tier that was
 * stored under the same id.
 */
import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import { piecesFrom, priceFrom } from '../goods/pieces.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/**
 * A new combo: its goods with the least count and the price of each, and its tiers, each with what has to be taken and
 * what is given for it.
 */
export function saveCombo({ db, user, body }: Call): string {
  const comboId = randomUUID()
  const goods = body.rows('productList', 100)
  const tiers = body.rows('giftList', 20)
  const code = body.required('code', '请填写套餐号', 50)
  const giftType = body.whole('giftType', 1)
  refuseIf(!goods.length, '请选择商品')
  refuseIf(
    db.one(sql`SELECT 1 FROM Combo WHERE companyId = ${user.companyId} AND code = ${code}`),
    '套餐号已存在',
  )
  // `onOffer` offers only combos whose `giftStatus` is 1, so one that is sent without it is on
  // sale. Dates keep their first ten characters, "2026-05-01T00:00" becoming "2026-05-01", because
  // they are compared with a plain day there; a blank one becomes null, which sets no limit.
  db.insert('Combo', {
    comboId,
    code,
    giftType,
    companyId: user.companyId,
    branchId: user.branchId,
    busiUserId: user.userId,
    name: body.required('name', '请填写套餐名称', 50),
    imageUrl: body.text('imageUrl') || null,
    giftStatus: body.has('giftStatus') ? body.flag('giftStatus') : 1,
    giftRule: body.whole('giftRule', 1),
    channelType: body.whole('channelType', 2),
    beginDate: body.text('beginDate').slice(0, 10) || null,
    endDate: body.text('endDate').slice(0, 10) || null,
    remark: body.text('remark'),
  })

  /** Goods with specifications are counted together, so each product stands once in a list, in one of its units. */
  const add = (rows: Body[], giftId: string | null) => {
    // The set is new in each call, so a product may stand among the goods and be a gift too, or be
    // given in several tiers.
    const listed = new Set<string>()
    for (const row of rows) {
      const { skuId, unitId, productId, productName } = orRefuse(
        db.one(
          sql`SELECT skuId, unitId, productId, productName
            FROM ProductSku s JOIN Product p USING (productId) JOIN ProductUnit USING (productId)
            WHERE s.companyId = ${user.companyId} AND isDel = 0 AND skuId = ${row.text('skuId')}
              AND unitId = ${row.text('productUnitId')}`,
        ),
        '商品不存在或已删除',
      )
      refuseIf(listed.has(productId), `${productName}：商品重复`)
      listed.add(productId)
      // Goods may have a least count of 0, which any document meets, but a gift of 0 pieces is
      // refused.
      const count = piecesFrom(row, giftId ? 'giftCount' : 'comboCount', `${productName}：数量`) ?? 0
      const price = priceFrom(row, 'comboPrice', `${productName}：价格`)
      refuseIf(count < 0 || (giftId && !count), `${productName}：数量不正确`)
      refuseIf(price < 0, '价格不能小于0')
      db.insert('ComboGoods', { comboId, giftId, skuId, unitId, count, price, remark: row.text('remark') })
    }
  }
  add(goods, null)
  for (const tier of tiers) {
    const giftId = randomUUID()
    const [giftCount, giftAmount] = [
      piecesFrom(tier, 'giftCount', '赠送条件') ?? 0,
      tier.amount('giftAmount') ?? 0,
    ]
    // Only the figure that `giftType` uses has to be above 0. For counts it is also the divisor in
    // `comboPrices`: with a `giftCount` of 10, 25 pieces earn the gifts twice.
    refuseIf((giftType === 2 ? giftAmount : giftCount) <= 0, '请填写赠送条件')
    db.insert('ComboTier', { giftId, comboId, name: tier.text('name'), giftCount, giftAmount })
    add(tier.rows('giftProductList', 20), giftId)
  }
  return comboId
}
