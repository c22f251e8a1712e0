import { UUID } from '@/common/values/uuid'
import { newSku, type Product, type Sku, type Spec, type SpecValue } from './product'

const mostSpecs = 4
const mostSkus = 100

/** A specification as it is chosen: 颜色 with 红 and 蓝. */
export interface ChosenSpec {
  specName: string
  values: string[]
}

export const countSkus = (values: unknown[][]) => values.reduce((count, { length }) => count * length, 1)

/** Goods have four specifications and a hundred SKUs at most. */
export function specsProblem(chosen: ChosenSpec[]): { title: string; content?: string } | undefined {
  if (chosen.length > mostSpecs) return { title: '规格最大支持4种' }
  if (countSkus(chosen.map(({ values }) => values)) > mostSkus)
    return { title: '多规格商品最大支持100个', content: '如大于100个，请联系客服！' }
}

/** Every combination of one value of each specification; those of the last one change fastest. */
const combinations = (specs: Spec[]) =>
  specs.reduce<SpecValue[][]>(
    (rows, { values }) => rows.flatMap(row => values.map(value => [...row, value])),
    [[]],
  )

/**
 * Gives the goods a SKU for every combination. What was entered for a combination that stays, stays with it; a new one
 * begins with the prices entered for the goods so far, of saved goods with those of the SKU that is most like it. Saved
 * SKUs never go. Combinations can be lacking among saved ones: of a new colour and a new size that two people added at
 * the same time.
 */
export function crossSkus(product: Product): void {
  const { skus, specs, units } = product
  const known = new Map(skus.map(sku => [sku.specValIds.join(), sku]))
  const crossed = combinations(specs).map(values => {
    const specValIds = values.map(({ specValId }) => specValId)
    const sku = known.get(specValIds.join())
    if (sku) return sku
    const shared = (other: Sku) => other.specValIds.filter(id => specValIds.includes(id)).length
    const like = [...skus].sort((a, b) => shared(b) - shared(a))[0]!
    const isKnown = product.productId || (like.specValIds.length && shared(like) === like.specValIds.length)
    const { salePrice, pfPrice, lowerPrice, buyPrice } = isKnown ? like : units[0]!
    const specification = values.map(({ specValName }) => specValName).join(';')
    return newSku({ specValIds, specification, salePrice, pfPrice, lowerPrice, buyPrice })
  })
  product.skus = [...skus.filter(sku => sku.isSaved), ...crossed.filter(sku => !sku.isSaved)]
  const left = new Set(product.skus.map(({ skuId }) => skuId))
  product.openingStock = product.openingStock.filter(({ skuId }) => left.has(skuId))
}

/** The specifications of new goods, as chosen; choosing none makes them goods with a single SKU again. */
export function chooseSpecs(product: Product, chosen: ChosenSpec[]): void {
  const old = new Map(product.specs.map(spec => [spec.specName, spec]))
  product.specs = chosen.map(({ specName, values }) => {
    const known = old.get(specName)
    return {
      specId: known?.specId ?? UUID(),
      specName,
      values: values.map(
        name => known?.values.find(({ specValName }) => specValName === name) ?? newValue(name),
      ),
    }
  })
  crossSkus(product)
}

const newValue = (specValName: string): SpecValue => ({ specValId: UUID(), specValName, isSaved: false })

/** A further value of a specification, such as a new size; the answer says why it cannot be added. */
export function addValue(product: Product, spec: Spec, typed: string): string | undefined {
  const name = typed.trim()
  if (!name) return '请输入属性名称'
  if (product.specs.some(({ values }) => values.some(({ specValName }) => specValName === name)))
    return '属性值重复！'
  // The last value may lead past the hundred: a shop with 99 variants can still bring out one more colour.
  if (product.skus.length >= mostSkus) return '子商品数量超出范围，不可继续添加商品'
  spec.values.push(newValue(name))
  crossSkus(product)
}

export function removeValue(product: Product, spec: Spec, value: SpecValue): void {
  spec.values = spec.values.filter(other => other !== value)
  crossSkus(product)
}
