/** Where a shop that has nothing in stock yet writes down what came in. */
export const goodsIn = '/pages/stockModule/otherGo/Add'
