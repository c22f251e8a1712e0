import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'

/** What roles can be granted, and the number that the service knows it by. */
const subjects = {
  shop: '01000',
  saleOffer: '10001',
  sale: '10002',
  saleReturn: '10003',
  custom: '10005',
  exchange: '10007',
  product: '20002',
  prices: '20003',
  costPrice: '20004',
  unit: '20005',
  buyOffer: '30001',
  buy: '30002',
  buyReturn: '30003',
  supplier: '30005',
  stock: '30006',
  stocktaking: '30007',
  assembly: '30008',
  stockOut: '30009',
  stockIn: '30010',
  storageType: '30011',
  warehouse: '30012',
  transfer: '30013',
  stockWarning: '30016',
  receivable: '40001',
  payable: '40002',
  receipt: '40003',
  payment: '40004',
  income: '40005',
  expense: '40006',
  cashFlow: '40008',
  account: '40009',
  saleReport: '50001',
  buyReport: '50002',
  profitReport: '50003',
  performance: '50005',
  combo: '60001',
  storedValue: '60002',
  deposit: '60003',
  points: '60004',
}
const acts = { see: 'V', add: 'A', change: 'M', void: 'W', approve: 'S' }

/** The right to do something with a subject: "sale.add". */
export type Right = `${keyof typeof subjects}.${keyof typeof acts}`

/** A right as the service writes it: "10002A". */
export function codeOf(right: Right): string {
  const [subject, act] = right.split('.') as [keyof typeof subjects, keyof typeof acts]
  return subjects[subject] + acts[act]
}

export const $Permission = {
  /** Whether the signed-in user may take the action behind a code such as "10002A". */
  purview(code: string): boolean {
    return storage.get('isAdmin') === 1 || (storage.get<string[]>('permission') ?? []).includes(code)
  },
}

export const may = (right: Right) => $Permission.purview(codeOf(right))

/** The test before an action; tells the user when he may not. */
export function mayDo(right: Right): boolean {
  const isAllowed = may(right)
  if (!isAllowed) toast('无此操作权限')
  return isAllowed
}
