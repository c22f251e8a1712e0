/** What goods are called where one SKU is meant: the product's name and, if it has one, the specification. */
export const goodsTitle = (goods: { productName: string; specification?: string | null }) =>
  [goods.productName, goods.specification].filter(Boolean).join('/')
