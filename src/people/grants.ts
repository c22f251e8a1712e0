/** A menu entry as roles are granted it, with a flag for each action in both texts. */
export interface Entry {
  menuId: string
  menuDesc: string
  /** The actions that it offers. */
  authStr: string
  /** Those that the role may take. */
  authValue: string
}

export interface Module {
  menuDesc: string
  subMenuList: Entry[]
}

/** What the flags stand for, place by place; two more are granted to nobody here. */
export const acts = ['查询', '新增', '编辑', '作废', '打印', '导出', '导入', '审核']

/** The acts of an entry to tick, by their places. */
export const offeredActs = ({ authStr }: Entry) =>
  acts.map((text, place) => ({ text, place })).filter(({ place }) => authStr[place] === '1')

/** The same flags with the one at a place turned. */
export const turned = (flags: string, place: number) =>
  [...flags.padEnd(10, '0')].map((flag, i) => (i === place ? String(1 - Number(flag)) : flag)).join('')

/** All that the role may do, by entry. */
export const granted = (modules: Module[]) =>
  modules
    .flatMap(({ subMenuList }) => subMenuList)
    .map(({ menuId, authValue }) => ({
      menuId,
      menuValue: authValue.slice(0, acts.length).padEnd(10, '0'),
    }))
