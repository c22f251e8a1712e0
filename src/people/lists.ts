/*
 * Builds the lists of accounts and of workers, which query the same address and differ in the
 * `userType` they ask for. `people` holds the common part and spreads `special` last, so whatever
 * a list passes in wins.
 */
import { byStore } from '@/components/list/filters'
import type { ListCard, ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { seesStores } from '@/common/session/scope'
import { navigateTo } from '@/shell/pages'
import type { Person } from './person'

/**
 * `as const` keeps text and colour a fixed pair instead of an array of strings. The pair is
 * readonly, which is why the cards copy it with a spread.
 */
const state = ({ isLock }: Person) => (isLock ? (['已停用'] as const) : (['已启用', 'success'] as const))

/** People of the company: accounts and workers are two lists of one kind. */
const people = (
  folder: 'staff' | 'worker',
  special: Pick<ListKind<Person>, 'title' | 'noun' | 'asks' | 'help'> & {
    card: (person: Person) => ListCard
  },
): ListKind<Person> => ({
  url: $appUrl.URL_User_PageQuery,
  failed: '查询失败！',
  id: 'userId',
  scope: () => ({}),
  period: false,
  filters: [byStore],
  // The whole person travels as page parameters; `personFrom` turns the flags of such a query back
  // into numbers.
  open: person => navigateTo(`/pages/setModule/${folder}/AddAndEdit`, { ...person }),
  add: { page: `/pages/setModule/${folder}/AddAndEdit` },
  flag: 'isDorefreshUser',
  leavesTo: 'below',
  ...special,
})

export const accountList = () =>
  people('staff', {
    title: '账号管理',
    noun: '账号',
    asks: { userType: '1,2' },
    // The main account shows its state only when it is locked, next to 主账号; every other account
    // shows it either way.
    card: person => ({
      title: person.userName,
      label: `登录账号：${person.loginName}`,
      tags: [
        (!person.isAdmin || person.isLock === 1) && [...state(person)],
        person.isAdmin === 1 && ['主账号', 'primary'],
      ],
      notes: [
        seesStores() && `所属门店：${person.branchName}`,
        `角色权限：${person.isAdmin ? '超级管理员' : person.roleNames || '--'}`,
      ],
      isVoid: person.isLock === 1,
    }),
    help: [
      '子账号特点',
      '·支持独立账号，独立密码，独立登录；',
      '',
      '子账号用处和权限',
      '·可配置仓库、价格权限；',
      '·查看自己客户及他人共享的客户；',
      '·查看自己单据及仓库权限内单据；',
      '·查看自己的业绩；',
      '',
      '协同管生意',
      '·适用销售人员独立开单，追收欠款。',
      '·适用财务人员管理账务。',
      '·适用仓管人员管理库存。',
      '·适用内部人员管理调拨。',
    ],
  })

/**
 * Type 3 has no account to sign in with, so the card names neither login nor roles.
 */
export const workerList = () =>
  people('worker', {
    title: '员工管理',
    noun: '员工',
    asks: { userType: '3' },
    // Without stores to see, the notes stay empty, and the remark goes with them.
    card: person => ({
      title: person.userName,
      tags: [[...state(person)]],
      notes: seesStores() ? [`所属门店：${person.branchName}`, `备注：${person.remark || '-'}`] : [],
      isVoid: person.isLock === 1,
    }),
    help: [
      '员工特点',
      '·不支持独立登录；',
      '',
      '员工有哪些用处？',
      '·支持员工业绩独立统计；',
      '·开单时，支持选择员工为经手人；',
      '·适用于内部人员领用、导购员、统一开单等场景。',
    ],
  })
