import { $appUrl } from '@/common/request/appUrl'
import { choicePage, useChoice } from './choice'

/** What a page gets when the user has ticked a class. */
export interface ChosenClass {
  typeClass: 1
  classId: string
  className: string
}

export const selectClass = choicePage<ChosenClass>('/pages/other/SelectClass', 'classValue')

export type ClassTree = 'ProductClass' | 'CustomClass' | 'SupplierClass' | 'FinanceClass'

/** What the page of one of the company's class trees is opened with. */
export const classPaths = (navbarTitle: string, controller: ClassTree) => ({
  navbarTitle,
  RootQuery: $appUrl[`URL_${controller}_RootQuery`],
  SubNodeQuery: $appUrl[`URL_${controller}_SubNodeQuery`],
  AddNode: $appUrl[`URL_${controller}_AddNode`],
  UpdateNode: $appUrl[`URL_${controller}_UpdateNode`],
  RemoveNode: $appUrl[`URL_${controller}_RemoveNode`],
})

/** Lets the user choose a class out of one of the trees, and add, rename and remove classes there. */
export const openClassTree = (navbarTitle: string, controller: ClassTree, financeType?: 1 | 2) =>
  selectClass.open({ ...classPaths(navbarTitle, controller), financeType })

/** Puts the chosen class into the page's form or filter. */
export const useChosenClass = (target: { classId: string; className: string }) =>
  useChoice(selectClass, ({ classId, className }) => void Object.assign(target, { classId, className }))
