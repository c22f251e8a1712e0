import type { Call } from './action.ts'
import { actions } from './actions.ts'
import { Body } from './body.ts'
import type { Row } from './database.ts'
import { noteWritten, writtenBefore } from './sentAgain.ts'

/**
 * The forms of new records. Each action answers the id of what it wrote down, and stands here with what the action that
 * changes such a record calls it: `Unit/Update` asks for a `unitId`.
 */
export const newRecords: Record<string, string> = {
  'Account/Save': 'accountId',
  'Branch/Save': 'belongBranchId',
  'Custom/Save': 'customId',
  'CustomAddress/Save': 'addressId',
  'CustomGrade/Save': 'gradeId',
  'Dictionary/Save': 'dictId',
  'Role/Save': 'roleId',
  'StorageType/Save': 'typeId',
  'StoreInfo/Save': 'storeId',
  'Supplier/Save': 'supplierId',
  'SysSpec/Save': 'specTemplateId',
  'Unit/Save': 'unitId',
  'User/Save': 'userId',
  'Warehouse/Save': 'warehouseId',
  'CustomClass/AddNode': 'classId',
  'FinanceClass/AddNode': 'classId',
  'ProductClass/AddNode': 'classId',
  'SupplierClass/AddNode': 'classId',
}

/**
 * A new record has an id of the phone's (`formId`) before its form is first sent. Sent again, for want of an answer, it is
 * the same record: what was changed on the form since is changed, by whoever may add it, and all else may be a colleague's
 * by now. That id is good in the session that named it alone. A client that sends none writes a new record each time.
 */
export function addOnce(call: Call, path: string): unknown {
  const { user, body } = call
  const { run, rights = [] } = actions[path]!
  const formId = body.text('formId', 50)
  if (!formId) return run(call)
  const form: Row = JSON.parse(body.without('formId', 'tryId'))
  const sent = JSON.stringify(form, (name, value) => (/password/i.test(name) ? undefined : value))
  const known = writtenBefore(call, formId)
  if (!known) {
    const recordId = run(call) as string
    noteWritten(call, recordId, formId, sent)
    return recordId
  }
  const { recordId } = known
  const before: Row = JSON.parse(known.sent)
  const changed = Object.keys({ ...before, ...form })
    .filter(name => JSON.stringify(form[name]) !== JSON.stringify(before[name]))
    .map(name => [name, form[name] ?? ''])
  if (!changed.length) return recordId
  user.correctsOwn(rights)
  const said = { ...Object.fromEntries(changed), before, [newRecords[path]!]: recordId }
  const update = path.replace('/Save', '/Update').replace('/Add', '/Update')
  actions[update]!.run({ ...call, body: new Body(said) })
  noteWritten(call, recordId, formId, sent)
  return recordId
}
