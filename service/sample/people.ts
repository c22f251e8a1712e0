import { flagsOf, numberOf, type Menu } from '../people/menus.ts'
import type { Act } from './act.ts'

/** A seller writes sales and takes money, and looks at stock; purchases, reports and costs are not his. */
const seller: Partial<Record<Menu, string>> = {
  saleOffer: 'VAM',
  sale: 'VA',
  saleReturn: 'VA',
  custom: 'VAM',
  product: 'V',
  stock: 'V',
  receivable: 'V',
  receipt: 'VA',
}

interface Listed {
  list: { userId: string; userName: string; roleId: string; warehouseId: string; warehouseName: string }[]
}

/** She sells from the shelves and the shop's own back room. */
const sellsFrom = ['门店后仓', '江湾一号仓']

export function peopleChapter(act: Act, { password }: { password: string }): void {
  act('Company/Update', { companyPhone: '021-55550126', companyAddress: '江湾路126号', industry: 2 })
  // The industry is chosen; the first steps on the home tab are still open.
  act('AppParam/Save', { paramCode: 'Novice', paramName: '新手引导', paramValue: '0,1' })

  act('Role/Save', { roleName: '销售员', roleDesc: '开单、收款、查库存' })
  const { roleId } = act<Listed>('Role/PageQuery').list[0]!
  const menuList = Object.entries(seller).map(([menu, actions]) => ({
    menuId: numberOf(menu as Menu),
    menuValue: flagsOf(actions),
  }))
  act('RoleMenu/Save', { roleId, menuList })

  const main = act<Listed>('User/PageQuery').list[0]!.userId
  act('User/Update', { userId: main, userName: '陈江湾' })
  const warehouses = act<Listed>('Warehouse/PageQuery', { pageSize: 50 }).list
  const warehousePerm = sellsFrom.map(
    name => warehouses.find(({ warehouseName }) => warehouseName === name)!.warehouseId,
  )
  act('User/Save', {
    type: 2,
    userName: '李晓燕',
    loginName: '13800000002',
    loginPassword: password,
    roleIds: roleId,
    warehousePerm: warehousePerm.join(),
    // Purchase and cost prices are hidden from her.
    pricePerm: '001010000',
    remark: '门店销售',
  })
  act('User/Save', { type: 3, userName: '王大力', remark: '送货' })
  const sales = act<Listed>('User/PageQuery').list.find(user => user.userName === '李晓燕')!.userId
  act('UserAudit/Save', { chooseUserId: sales, auditUserId: main })
}
