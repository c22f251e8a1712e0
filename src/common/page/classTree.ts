import { $appUrl } from '@/common/request/appUrl'
import { navigateTo, type PageState } from '@/shell/pages'
import { useSelectionReturn } from './selection'

/** What a page gets in its field `value` when the user has ticked a class. */
export interface ChosenClass {
  typeClass: 1
  classId: string
  className: string
}

type Controller = 'ProductClass' | 'CustomClass' | 'SupplierClass' | 'FinanceClass'

/** Lets the user choose a class out of one of the company's trees, and add, rename and remove classes there. */
export const openClassTree = (navbarTitle: string, controller: Controller, financeType?: 1 | 2) =>
  navigateTo('/pages/other/SelectClass', {
    navbarTitle,
    financeType,
    RootQuery: $appUrl[`URL_${controller}_RootQuery`],
    SubNodeQuery: $appUrl[`URL_${controller}_SubNodeQuery`],
    AddNode: $appUrl[`URL_${controller}_AddNode`],
    UpdateNode: $appUrl[`URL_${controller}_UpdateNode`],
    RemoveNode: $appUrl[`URL_${controller}_RemoveNode`],
  })

/** Puts the chosen class into the page's form or filter. */
export function useChosenClass(state: PageState, target: { classId: string; className: string }): void {
  useSelectionReturn<ChosenClass>(state, 'value', ({ classId, className }) => {
    Object.assign(target, { classId, className })
  })
}
