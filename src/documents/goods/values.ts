import { reactive } from 'vue'

/** What the detail of a product tells of its specifications, their values, and which values make which SKU. */
export interface Specifications {
  sysProductSpecList: { specId: string; specName: string }[]
  sysProductSpecValList: { specId: string; specValId: string; specValName: string }[]
  sysProductSkuSpecValList: { skuId: string; specValId: string }[]
}

/** Lists the SKUs whose values are all ticked. One value of each specification always stays ticked. */
export function valueFilter(detail: Specifications) {
  const specifications = detail.sysProductSpecList.map(({ specId, specName }) => ({
    specName,
    values: detail.sysProductSpecValList.filter(value => value.specId === specId),
  }))
  const ticked = reactive(new Set(specifications.map(({ values }) => values[0]?.specValId)))

  return {
    specifications,
    ticked,
    lists: (skuId: string) =>
      detail.sysProductSkuSpecValList.every(sku => sku.skuId !== skuId || ticked.has(sku.specValId)),
    turn({ specId, specValId }: Specifications['sysProductSpecValList'][number]) {
      if (!ticked.has(specValId)) ticked.add(specValId)
      else if (
        detail.sysProductSpecValList.some(
          other => other.specId === specId && other.specValId !== specValId && ticked.has(other.specValId),
        )
      )
        ticked.delete(specValId)
    },
  }
}

export type ValueFilter = ReturnType<typeof valueFilter>
