/*
 * Runs the filter on a product with two colours and two soles, and checks after each turn which of
 * its four SKUs are listed.
 */
import { expect, test } from 'vitest'
import { valueFilter } from './values'

test('SKUs are listed by ticked values; the last one of a specification stays', () => {
  const value = (specId: string, specValName: string) => ({
    specId,
    specValId: specId + specValName,
    specValName,
  })
  // Order matters: the first value of each specification starts ticked, here colour 白 and sole 黑,
  // so 白黑 alone is listed at first.
  const values = [value('colour', '白'), value('colour', '黑'), value('sole', '黑'), value('sole', '白')]
  const filter = valueFilter({
    sysProductSpecList: [
      { specId: 'colour', specName: '颜色' },
      { specId: 'sole', specName: '鞋底' },
    ],
    sysProductSpecValList: values,
    sysProductSkuSpecValList: ['白黑', '白白', '黑黑', '黑白'].flatMap(skuId => [
      { skuId, specValId: `colour${skuId[0]}` },
      { skuId, specValId: `sole${skuId[1]}` },
    ]),
  })
  const listed = () => ['白黑', '白白', '黑黑', '黑白'].filter(filter.lists)
  const [white, black] = values as [(typeof values)[0], (typeof values)[0]]

  expect(listed()).toEqual(['白黑'])
  filter.turn(black!)
  expect(listed()).toEqual(['白黑', '黑黑'])
  filter.turn(white!)
  // 黑 is now the last ticked colour, so this turn changes nothing.
  filter.turn(black!)
  expect(listed()).toEqual(['黑黑'])
})
