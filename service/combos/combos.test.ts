/*
 * Saves combos that differ from a working one in their dates, status or channel, and checks which
 * of them are offered for a product. shopWithCombos hands out the test shop together with `save`
 * and `offered`, which share its one product.
 */
import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { today } from '../time.ts'

const day = (shift: number) => today(new Date(Date.now() + shift * 86_400_000))

function shopWithCombos() {
  const at = shop()
  const { ask, piece, box, productId } = at
  const water = { skuId: 'water', productUnitId: piece }
  // The given fields come last and replace the defaults, so a test names just what makes its combo
  // different.
  const save = (code: string, fields = {}) =>
    ask<string>('ProductCombo/ComboSave', {
      code,
      name: code,
      productList: [{ ...water, comboCount: 6, comboPrice: 2.5 }],
      giftList: [{ giftCount: 12, giftProductList: [{ skuId: 'water', productUnitId: box, giftCount: 1 }] }],
      ...fields,
    })
  const offered = () =>
    ask('ProductCombo/ComboPageQueryByProduct', { productId }).list.map(({ code }: { code: string }) => code)
  return { ...at, water, save, offered }
}

test('a combo is offered with its goods while it is on sale, in its days, and as long as all of it can be had', () => {
  const { db, ask, save, offered, productId } = shopWithCombos()
  // Begins and ends today, so both limits must count as inside.
  const comboId = save('夏', { beginDate: day(0), endDate: day(0) })
  save('下架', { giftStatus: 0 })
  save('过期', { endDate: day(-1) })
  save('未到', { beginDate: day(1) })
  save('网店', { channelType: 1 })
  expect(() => save('夏')).toThrow('套餐号已存在')
  expect(offered()).toEqual(['夏'])
  expect(ask('ProductCombo/ComboPageQuery', { giftStatus: 1, name: '夏' }).total).toBe(1)
  expect(ask('ProductCombo/ComboDetail', { comboId })).toMatchObject({
    productList: [{ productId, skuId: 'water', unitName: '个', comboCount: 6, comboPrice: 2.5 }],
    giftList: [{ giftCount: 12 }],
    giftProductList: [{ skuId: 'water', unitName: '箱', giftCount: 1 }],
  })
  // The combo itself is unchanged; that its goods are off sale has to be enough to withdraw it.
  db.update('ProductSku', { upStatus: 0 }, { productId })
  expect(offered()).toEqual([])
})
