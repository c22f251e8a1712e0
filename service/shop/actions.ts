import type { Actions } from '../action.ts'
import { shopOrders } from './orders.ts'
import { shop } from './shop.ts'
import { shoppers } from './shoppers.ts'

export const shopActions: Actions[] = [shopOrders, shop, shoppers]
