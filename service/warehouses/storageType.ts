import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'

const missing = '业务类型不存在或已删除'

/** What other stock-ins (1) and stock-outs (2) are for: samples, gifts, losses … */
export const storageTypes: Actions = {
  'StorageType/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: 'typeId, typeName, storageType',
      from: 'StorageType',
      where: new Where('companyId = ? AND isDel = 0', user.companyId).andIf(
        body.number('storageType'),
        'storageType = ?',
      ),
      order: 'sort',
    }),
  ),

  'StorageType/Save': writing.allowed('storageType.see', ({ db, user, body }) => {
    const storageType = body.whole('storageType')
    refuseIf(storageType !== 1 && storageType !== 2, '请选择入库或出库')
    const typeId = randomUUID()
    const typeName = body.required('typeName', '请填写业务名称', 50)
    db.insert('StorageType', { typeId, companyId: user.companyId, typeName, storageType })
  }),

  'StorageType/Update': writing.allowed('storageType.see', ({ db, user, body }) => {
    const type = body.said(false, { typeName: () => body.required('typeName', '请填写业务名称', 50) })
    const key = { typeId: body.text('typeId'), companyId: user.companyId, isDel: 0 }
    refuseIf(!db.update('StorageType', type, key), missing)
  }),

  /** Documents written before keep its name. */
  'StorageType/Remove': writing.allowed('storageType.see', ({ db, user, body }) => {
    const key = { typeId: body.text('typeId'), companyId: user.companyId, isDel: 0 }
    refuseIf(!db.update('StorageType', { isDel: 1 }, key), missing)
  }),
}
