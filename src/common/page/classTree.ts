import { $appUrl } from '@/common/request/appUrl'
import { may, type Right } from '@/common/session/permission'
import { choicePage } from './choice'

export const selectClass = choicePage<{ classId: string; className: string }>('/pages/other/SelectClass')

export type ClassTree = 'ProductClass' | 'CustomClass' | 'SupplierClass' | 'FinanceClass'

/** Classes are kept by whoever writes down or changes what is sorted into them, or what goods earn by class. */
const keepers: Record<ClassTree | 'ExpenseClass', Right[]> = {
  ProductClass: ['product.add', 'product.change', 'points.change'],
  CustomClass: ['custom.add', 'custom.change'],
  SupplierClass: ['supplier.add', 'supplier.change'],
  FinanceClass: ['income.add'],
  ExpenseClass: ['expense.add'],
}

/**
 * What the page of one of the company's class trees is opened with; without the last three it only shows the tree. The
 * classes of money are two trees: `financeType` 1 those of incomes, 2 those of expenses.
 */
export const classPaths = (navbarTitle: string, controller: ClassTree, financeType?: 1 | 2) => ({
  navbarTitle,
  financeType,
  RootQuery: $appUrl[`URL_${controller}_RootQuery`],
  SubNodeQuery: $appUrl[`URL_${controller}_SubNodeQuery`],
  ...(keepers[financeType === 2 ? 'ExpenseClass' : controller].some(may) && {
    AddNode: $appUrl[`URL_${controller}_AddNode`],
    UpdateNode: $appUrl[`URL_${controller}_UpdateNode`],
    RemoveNode: $appUrl[`URL_${controller}_RemoveNode`],
  }),
})

/** Lets the user choose a class out of one of the trees, and add, rename and remove classes there. */
export const openClassTree = (navbarTitle: string, controller: ClassTree, financeType?: 1 | 2) =>
  selectClass.open(classPaths(navbarTitle, controller, financeType))
