// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { classPaths } from '@/common/page/classTree'
import { storage } from '@/shell/storage'
import {
  customScope,
  dataScope,
  employeePermissions,
  offerScope,
  receivableScope,
  reportScope,
} from './dataScope'
import { $login, type UserInfo } from './login'
import { $Permission } from './permission'
import { getBranchInfo } from './scope'

beforeEach(storage.clear)

/**
 * Signs in a plain staff member of the store "mine"; whatever `user` holds replaces these
 * defaults. productType is left out, so a test is about a single store until it passes 4, which
 * isMultiStore looks for.
 */
const signIn = (user: Partial<UserInfo>) =>
  $login.setUserInfo({
    isAdmin: 0,
    currentUserId: 'me',
    branchId: 'mine',
    branchAdmin: 0,
    ...user,
  } as UserInfo)

test('a role allows what its flags name; the main account is allowed everything, whoever was signed in before', () => {
  // The first digit of a menuValue grants V and the second A. The second record names 10002 again,
  // yet 10002V is stored once; a value of zeros grants nothing.
  const umList = [
    { menuCode: '10002', menuValue: '1100000000' },
    { menuCode: '10002', menuValue: '1' },
    { menuCode: '30007', menuValue: '0000000000' },
  ]
  signIn({ umList })
  expect(storage.get('permission')).toEqual(['10002V', '10002A'])
  expect(['10002A', '10002M', '30007V'].map($Permission.purview)).toEqual([true, false, false])

  // The role grants 20004V both times, but a "1" at position 4 of pricePerm takes it away again.
  const costs = { umList: [{ menuCode: '20004', menuValue: '1' }] }
  const seesCosts = ['000010000', '000000000'].map(pricePerm => {
    signIn({ ...costs, pricePerm })
    return $Permission.purview('20004V')
  })
  expect(seesCosts).toEqual([false, true])

  signIn({ umList, isAdmin: 1 })
  // The list of the staff sign-in before must be gone; purview then answers from isAdmin alone.
  expect(storage.get('permission')).toBeUndefined()
  expect($Permission.purview('30007V')).toBe(true)
})

test('who only books expenses keeps their classes, and not those of incomes', () => {
  signIn({ umList: [{ menuCode: '40006', menuValue: '1100000000' }] })
  const keeps = (financeType: 1 | 2) => 'AddNode' in classPaths('分类', 'FinanceClass', financeType)
  expect([keeps(1), keeps(2)]).toEqual([false, true])
})

const prices = (sees: boolean) => ({
  salePermission: sees,
  pfPermission: sees,
  buyPermission: sees,
  lowerPermission: sees,
  costPermission: sees,
})
const rights = (has: boolean) => ({
  billPermission: has,
  isSetBusinessDate: has,
  billPower: has,
  isProhibitPrice: has,
})

// Of the nine digits, the first five hide a price when "1" and the last four set their flag when
// "1". With null neither comparison matches, so everything is false. isAdmin overrides the prices
// only: "111110000" still shows them all.
test.each([
  ['no box ticked', '000000000', 0, prices(true), rights(false)],
  ['all boxes ticked', '111111111', 0, prices(false), rights(true)],
  ['no rights known', null, 0, prices(false), rights(false)],
  ['the main account', '111110000', 1, prices(true), rights(false)],
])('%s', (_, pricePerm, isAdmin, pricesSeen, rightsHeld) => {
  signIn({ pricePerm, isAdmin })
  expect(getBranchInfo()).toMatchObject({ pricePerm: pricesSeen, ...rightsHeld })
})

test('warehouses are a list of ids', () => {
  signIn({ warehousePerm: 'a,,b,' })
  // The split gives "a", "", "b", "", and the empty pieces are dropped.
  expect(getBranchInfo().warehousePerm).toEqual(['a', 'b'])
})

const own = { busiUserId: 'me', searchType: 2 }
const ownInStore = { queryBranchId: 'mine', busiUserId: 'me' }
const store = { queryBranchId: 'mine' }
const other = { queryBranchId: 'other' }
/**
 * Position 5 is the digit that getBranchInfo reads as billPermission.
 */
const seesOthers = { pricePerm: '000001000' }

// What each query is narrowed to while the page's filter names the store "other".
test.each([
  ['one store, main account', { isAdmin: 1 }, {}, {}, {}],
  ['one store, staff', {}, own, own, { beglongUserId: 'me' }],
  ['one store, staff who see others', seesOthers, {}, own, { beglongUserId: '' }],
  ['stores, main account', { productType: 4, isAdmin: 1 }, other, other, other],
  ['stores, manager', { productType: 4, branchAdmin: 1 }, store, store, { ...store, beglongUserId: '' }],
  ['stores, staff', { productType: 4 }, ownInStore, ownInStore, { ...store, beglongUserId: 'me' }],
])('%s', (_, user, documents, reports, receivables) => {
  signIn(user)
  // That right lifts the limit on documents but not on reports. With several stores, "other" gets
  // through for the main account alone; managers and staff are held to "mine".
  expect(dataScope('other')).toEqual(documents)
  expect(reportScope('other')).toEqual(reports)
  expect(receivableScope('other')).toEqual(receivables)
})

test('pre-orders that wait for named approvers are seen by these; customers by their owner', () => {
  // One record holds both switches: the "1" is for SaleApproval, the "0" leaves BuyApproval off.
  storage.set('setParasList', [{ paramCode: 'setExamine', paramValue: '1,0' }])
  signIn({ productType: 4 })
  expect(offerScope('SaleApproval')).toEqual({ ...store, busiUserId: '', auditUserIdOrBusiUserId: 'me' })
  expect(offerScope('BuyApproval')).toEqual(ownInStore)
  // Unlike dataScope, this keeps the store that the filter names, even for staff.
  expect(customScope('other')).toEqual({ ...other, beglongUserId: 'me' })

  signIn({ productType: 4, ...seesOthers })
  expect(offerScope('SaleApproval')).toEqual({})
  expect(employeePermissions()).toEqual({ ...store, busiUserId: '' })
})
