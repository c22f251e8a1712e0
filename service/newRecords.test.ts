/*
 * Checks that a form which is sent again under the same `formId`, as after a lost answer, leaves
 * one record holding what was sent last. The first test runs each entry of `forms` through `left`,
 * once as a single save and once as three, and compares the rows. The others cover areas and
 * places that are named in lists, hold the actions against `newRecords` so that a new saving
 * action must be sorted into one group or the other, and follow a clerk whose rights and session
 * limit what he may correct.
 */
import { expect, test } from 'vitest'
import { actions } from './actions.ts'
import type { Row } from './database.ts'
import { kinds } from './documents/kinds/index.ts'
import { newRecords } from './newRecords.ts'
import { flagsOf } from './people/menus.ts'
import { raw, sql } from './sql.ts'
import { testCompany, undone } from './testing.ts'

/** Each form of a new record: its table, what was typed first, and what else stood there when it was sent again. */
const forms: Record<string, [table: string, first: Row, then: Row]> = {
  'Account/Save': ['Account', { accountCode: '1', accountName: '银行', initAmt: 1000 }, { accountCode: '2' }],
  'Branch/Save': ['Branch', { branchCode: '2', branchName: '东店' }, { branchCode: '3', isDefault: 1 }],
  'Custom/Save': [
    'Custom',
    { customCode: 'K1', customName: '王家', initAmt: 500, maxArrears: 800, accPeriodType: 0 },
    { customName: '王家店', initAmt: 5000, accPeriodType: 1, repaymentDate: '2026-05-07', maxArrears: null },
  ],
  'CustomAddress/Save': [
    'CustomAddress',
    { recName: '王', recPhone: '13900000001', recAddress: '东街1号' },
    { recAddress: '东街2号', isDefault: 1 },
  ],
  'CustomClass/AddNode': ['ClassNode', { className: '批发' }, { className: '批发部' }],
  'CustomGrade/Save': ['CustomGrade', { gradeName: '金', precent: 90, pfPrecent: 95 }, { precent: 80 }],
  'Dictionary/Save': [
    'Dictionary',
    { dictCode: 'label', itemText: '周一', itemValue: '周一' },
    { itemText: '周二' },
  ],
  'FinanceClass/AddNode': ['ClassNode', { className: '房租' }, { className: '水电' }],
  'ProductClass/AddNode': ['ClassNode', { className: '酒', points: 1 }, { className: '酒水', points: 2 }],
  'Role/Save': ['Role', { roleName: '店员' }, { roleName: '店长', roleDesc: '管店' }],
  'StorageType/Save': [
    'StorageType',
    { typeName: '样品', storageType: 1 },
    { typeName: '损耗', storageType: 2 },
  ],
  'StoreInfo/Save': [
    'StoreInfo',
    { storeName: '小店', storePhone: '1', storeAddress: '东街', storeImage: 'a' },
    { storeName: '大店', storeImage: 'b' },
  ],
  'Supplier/Save': [
    'Supplier',
    { supplierCode: 'G1', supplierName: '李家', initAmt: 500 },
    { initAmt: 5000 },
  ],
  'SupplierClass/AddNode': ['ClassNode', { className: '厂家' }, { className: '工厂' }],
  'SysSpec/Save': ['SysSpec', { paramName: '颜色', paramValue: '[白,蓝]' }, { paramValue: '[白,红]' }],
  'Unit/Save': ['Unit', { unitName: '桶' }, { unitName: '大桶', isDecimal: 1 }],
  'User/Save': [
    'User',
    { type: 2, userName: '李', loginName: 'li', loginPassword: '123456', pricePerm: '000000000' },
    { loginName: 'lily', pricePerm: '111100000' },
  ],
  'Warehouse/Save': [
    'Warehouse',
    { warehouseCode: '2', warehouseName: '东仓' },
    { warehouseCode: '3', remark: '冷' },
  ],
}

test('a new record that was changed after its first save got no answer is one, as it was sent last', () => {
  const { ask, db } = testCompany()
  // Only the right side is sorted, so `forms` must itself stand in alphabetical order, and a new
  // entry of `newRecords` needs a form at its proper place.
  expect(Object.keys(forms)).toEqual(Object.keys(newRecords).sort())
  const [{ customId }] = ask('Custom/PageQuery').list
  // Values that may differ between two runs of the same save. They are overwritten in each row
  // before the comparison, or equal records would look different.
  const each = { passwordHash: '', inviteCode: '', createTime: '', sort: 0 }
  for (const [path, [table, first, then]] of Object.entries(forms)) {
    // For a path that adds no node this is `false`, which the form below turns into `undefined`.
    // For `CustomClass/AddNode` it is the root that `CustomClass/RootQuery` answers.
    const tree = path.endsWith('AddNode') && ask(path.replace('AddNode', 'RootQuery')).classId
    const classId =
      table === 'Custom' || table === 'Supplier' ? ask(`${table}Class/RootQuery`).classId : undefined
    const form = { ...first, customId, classId, targetNodeClassId: tree || undefined }
    // Whole rows are remembered, not ids: an old row that a save alters no longer matches its text
    // here, so side effects on other records are compared as well.
    const before = new Set(db.all(sql`SELECT * FROM ${raw(table)}`).map(row => JSON.stringify(row)))
    /** The rows that these saves leave behind, but for what is each one's own. */
    const left = (...saves: Row[]) => {
      let rows: string[] = []
      const look = (id: string) => {
        const others = db
          .all(sql`SELECT * FROM ${raw(table)}`)
          .filter(row => !before.has(JSON.stringify(row)))
        // The record's own id gives way to a fixed word, as each run makes another one. Sorting
        // then takes the order of the table out of the comparison.
        rows = others.map(row => JSON.stringify({ ...row, ...each }).replace(id, 'id')).sort()
      }
      // Both calls of `left` measure against the same `before`, so the rows of the first must be
      // gone when the second starts. `look` has to read the table while they are still there.
      undone(db, () => saves.map(save => ask(path, save)).at(-1), path, look)
      return rows
    }
    const last = { ...form, ...then }
    const once = left(last)
    // Two empty lists would be equal too, and the comparison below would then prove nothing.
    expect(once.length, path).toBeGreaterThan(0)
    // The first save writes, the second corrects and the third finds nothing changed. For
    // `Unit/Save`, 桶 becomes 大桶 with `isDecimal` 1 through `Unit/Update`, and the third only
    // answers the id again.
    expect(left({ ...form, formId: 'a' }, { ...last, formId: 'a' }, { ...last, formId: 'a' }), path).toEqual(
      once,
    )
  }
})

test('areas and places that were named without an answer are named anew, but for those in use', () => {
  const { ask } = testCompany()
  const [{ warehouseId }] = ask('Warehouse/PageQuery').list
  const named = (...codes: string[]) => codes.map(code => ({ code }))
  const areas = () => ask('WarehouseArea/PageQuery').list as Row[]
  const saveAreas = (...codes: string[]) =>
    ask('WarehouseArea/Save', { formId: 'a', warehouseId, areCodeArray: named(...codes) })
  // Both saves carry the form id `a`. The second list replaces the first: B goes, C comes, and A
  // is not refused as a duplicate of itself.
  saveAreas('A', 'B')
  saveAreas('A', 'C')
  expect(areas().map(area => area.areaCode)).toEqual(['A', 'C'])

  // The first area is A, by the order just checked. The places below are put into it, which
  // matters for the last expectation.
  const { areaId } = areas()[0]!
  const savePlaces = (...codes: string[]) =>
    ask('WarehouseLocation/Save', { formId: 'b', warehouseId, areaId, locationCodeArray: named(...codes) })
  savePlaces('1', '2')
  savePlaces('1', '3')
  const places = ask('WarehouseLocation/PageQuery').list as Row[]
  expect(places.map(place => place.locationCode)).toEqual(['1', '3'])
  // Area A holds places by now, so the same form can no longer name it anew and meets it as one
  // that exists.
  expect(() => saveAreas('A')).toThrow('已有库区A')
})

test('no form of a new record is forgotten', () => {
  /** What they write is known again by what it says, or by an id in it. */
  const others = [
    'AppParam/Save',
    'Product/Save',
    'ProductCombo/ComboSave',
    'ProductSkuLocation/Save',
    'RoleMenu/Save',
    'StoreOrder/Save',
    'StoreStoreUser/Save',
    'UserAudit/Save',
    'WarehouseArea/Save',
    'WarehouseLocation/Save',
    ...kinds.map(({ name }) => `${name}/Save`),
  ]
  // The slash before the name matters: `ProductCombo/ComboSave` is found by its own alternative,
  // not by `Save`.
  const saves = Object.keys(actions).filter(path => /\/(Save|ComboSave|AddNode)$/.test(path))
  // What is left over is listed by path, so a failure tells which action must go into `newRecords`
  // or into `others`.
  expect(saves.filter(path => !newRecords[path] && !others.includes(path))).toEqual([])
})

test('who may only add corrects his own, and what a colleague changed meanwhile stays', () => {
  const { ask, as, db } = testCompany()
  ask('Role/Save', { roleName: '录入员' })
  const { roleId } = ask('Role/PageQuery').list[0]
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '10005', menuValue: flagsOf('VA') }] })
  ask('User/Save', { type: 2, userName: '李', loginName: 'li', loginPassword: '123456', roleIds: roleId })
  const userId = db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'li'`)
  // The same user in two sessions. A form id counts only in the session that named it, which the
  // last expectation relies on.
  const [clerk, elsewhere] = [as(userId), as(userId)]
  const { classId } = ask('CustomClass/RootQuery')
  const picture = (name: string) => ({
    annexName: name,
    relativePath: `karvo/phoneImg/2026/05/01/${name}.jpg`,
  })
  const form = {
    formId: 'a',
    classId,
    customName: '王家',
    initAmt: 500,
    annexList: [picture('a'), picture('b')],
  }

  const customId = clerk('Custom/Save', form)
  // The form has no `remark`, so this change by another user is not among the fields that differ
  // when the clerk sends his form again.
  ask('Custom/Update', { customId, remark: '大客户' })
  // Against the first form only `initAmt` and `annexList` differ: picture a is dropped, b stays
  // and c is new.
  const changed = { ...form, initAmt: 5000, annexList: [picture('b'), picture('c')] }
  expect(clerk('Custom/Save', changed)).toBe(customId)
  expect(ask('Custom/Detail', { customId })).toMatchObject({ totalAmt: 5000, remark: '大客户' })
  expect(ask('Annex/List', { busiId: customId, detailId: customId })).toMatchObject([
    picture('b'),
    picture('c'),
  ])

  // The right to correct comes with sending the form again. Calling the update directly still
  // needs the right to change customers.
  expect(() => clerk('Custom/Update', { customId, initAmt: 1 })).toThrow('无此操作权限')
  // Here the form id is unknown, so the save runs as for a new customer and meets the 王家 that is
  // already there.
  expect(() => elsewhere('Custom/Save', form)).toThrow('已有同名同电话的客户')
})
