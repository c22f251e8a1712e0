import { toNumber } from '@/common/values/numbers'

const groups = [/^[\u4e00-\u9fa5]/, /^[a-z]/i, /^\d/]
/** Signs before Chinese, Chinese before letters, letters before digits. */
const groupOf = (text: string) => groups.findIndex(group => group.test(text)) + 1

/** Puts the SKUs of a product into the order in which every picker shows them: 2号 before 10号. */
export function sortList<T extends { specification?: string | null }>(list: T[]): T[] {
  return list.sort((first, second) => {
    const [a, b] = [first.specification ?? '', second.specification ?? '']
    const group = groupOf(a)
    if (group !== groupOf(b)) return group - groupOf(b)
    if (group === 0) return 0
    return group === 3 ? toNumber(a) - toNumber(b) : a.localeCompare(b, 'zh')
  })
}

/** What goods are called where one SKU is meant: the product's name and, if it has one, the specification. */
export const goodsTitle = (goods: { productName: string; specification?: string | null }) =>
  [goods.productName, goods.specification].filter(Boolean).join('/')
