/*
 * Gathers the actions for classes, products, specifications and units into one list.
 */
import type { Actions } from '../action.ts'
import { classTrees } from './classTree.ts'
import { product } from './product.ts'
import { spec } from './specPresets.ts'
import { unit } from './unit.ts'

export const goodsActions: Actions[] = [classTrees, product, spec, unit]
