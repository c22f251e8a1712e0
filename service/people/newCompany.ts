import { randomUUID } from 'node:crypto'
import type { Database } from '../database.ts'
import { sql } from '../sql.ts'
import { hashPassword } from './secrets.ts'
import { now } from '../time.ts'

/** The number of the walk-in customer whom a company is opened with. */
export const walkInCode = 'KH000'

interface NewCompany {
  /** The phone with which the main account signs in. */
  phone: string
  password?: string
  /** Its password as it is kept; null: there is none yet. */
  passwordHash?: string | null
  companyName?: string
  /** 4 = several stores. */
  productType?: number
  /** 1 = registered with one tap: the account sets its password later. */
  registerType?: number
}

/** A company with all that its first sale needs, and nothing else. Answers with the id of its main account. */
export function createCompany(
  db: Database,
  {
    phone,
    password,
    passwordHash = password ? hashPassword(password) : null,
    companyName = '',
    productType = 1,
    registerType = 0,
  }: NewCompany,
): string {
  const [companyId, branchId, userId] = [randomUUID(), randomUUID(), randomUUID()]
  const createTime = now()
  db.write(() => {
    db.insert('Company', { companyId, companyName, productType, createTime })
    db.insert('Branch', {
      branchId,
      companyId,
      branchCode: '01',
      branchName: '总店',
      isMain: 1,
      isDefault: 1,
    })
    db.insert('User', {
      userId,
      companyId,
      branchId,
      createTime,
      registerType,
      userName: '管理员',
      loginName: phone,
      userPhone: phone,
      passwordHash,
      userType: 1,
      isAdmin: 1,
      isModifyPwd: registerType === 1 ? 0 : 1,
    })
    const roots = {
      Product: '全部商品',
      Custom: '全部客户',
      Supplier: '全部供应商',
      Income: '日常收入',
      Expense: '日常支出',
    }
    const classes = Object.entries(roots).map(([tree, className]) => ({
      classId: randomUUID(),
      companyId,
      tree,
      className,
    }))
    for (const root of classes) db.insert('ClassNode', root)
    addDefaultCustom(db, companyId)
    db.insert('Warehouse', {
      warehouseId: randomUUID(),
      companyId,
      branchId,
      warehouseCode: '01',
      warehouseName: '默认仓库',
      isDefault: 1,
    })
    db.insert('Account', {
      accountId: randomUUID(),
      companyId,
      branchId,
      accountCode: '001',
      accountName: '现金',
      isDefault: 1,
    })
    const storageTypes = { 其他入库: 1, 其他出库: 2 }
    for (const [typeName, storageType] of Object.entries(storageTypes))
      db.insert('StorageType', { typeId: randomUUID(), companyId, typeName, storageType })
  })
  return userId
}

/** The same for a shop that registers: it finds the units that most goods are counted in. */
export function openCompany(db: Database, company: NewCompany): string {
  const userId = createCompany(db, company)
  const { companyId } = db.one(sql`SELECT companyId FROM User WHERE userId = ${userId}`)!
  for (const unitName of ['个', '件', '瓶', '盒', '箱'])
    db.insert('Unit', { unitId: randomUUID(), companyId, unitName })
  return userId
}

/** Retail sales are written for this customer unless another is chosen. */
export function addDefaultCustom(db: Database, companyId: string): void {
  const { branchId, classId } = db.one(
    sql`SELECT branchId, classId FROM Branch JOIN ClassNode USING (companyId)
      WHERE companyId = ${companyId} AND isMain = 1 AND tree = 'Custom' AND parentId IS NULL`,
  )!
  db.insert('Custom', {
    customId: randomUUID(),
    companyId,
    branchId,
    createTime: now(),
    customCode: walkInCode,
    customName: '散客',
    classId,
    isDefault: 1,
    isWalkIn: 1,
  })
}
