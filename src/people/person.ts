import type { Query } from '@/shell/pages'
import { toNumber } from '@/common/values/numbers'

/** Who works in the company: with an account he signs in, without one he is only named on documents. */
export interface Person {
  userId: string
  userName: string
  loginName: string | null
  /** 1 the main account, 2 an account, 3 a worker without one. */
  userType: number
  isAdmin: number
  /** 1: manages his store. */
  branchAdmin: number
  /** 1: stopped. */
  isLock: number
  branchId: string
  branchName: string
  remark: string
  roleNames: string
  /** Joined by ",", as `warehousePerm`. */
  roleIds: string
  warehousePerm: string
  /** A flag for each of `documentRights`. */
  pricePerm: string
}

/** What an account may see and do whatever its roles say, in the order of its flags. */
export const documentRights = [
  '禁止-查看零售价',
  '禁止-查看批发价',
  '禁止-查看参考进货价',
  '禁止-查看最低售价',
  '禁止-查看成本价',
  '允许-查看他人单据',
  '禁止-修改业务日期',
  '允许-帮他人代开单',
  '禁止-开单修改商品单价',
]

/** Somebody as a page was opened with him, where it was: routes carry texts. */
export function personFrom(query: Query): Person | undefined {
  if (!query.userId) return
  const numbers = ['userType', 'isAdmin', 'branchAdmin', 'isLock'].map(name => [name, toNumber(query[name])])
  const texts = { loginName: '', remark: '', roleIds: '', warehousePerm: '', pricePerm: '' }
  return { ...texts, ...query, ...Object.fromEntries(numbers) }
}
