import { randomUUID } from 'node:crypto'
import { concerned, writing, type Actions, type Call } from '../action.ts'
import { found, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import { customInReach } from './custom.ts'
import { customKind } from './partner.ts'

const fieldsFrom = ({ body }: Call) => ({
  recName: body.required('recName', '请填写联系人名称', 50),
  recPhone: body.required('recPhone', '请填写联系人电话', 50),
  recAddress: body.required('recAddress', '请填写送货地址', 200),
  remark: body.text('remark', 200),
  isDefault: body.flag('isDefault'),
})

/** A customer has one default address at most: the one marked last. */
function unmarkOthers({ db, body }: Call, customId: string, addressId: string) {
  if (body.flag('isDefault'))
    db.run(
      'UPDATE CustomAddress SET isDefault = 0 WHERE customId = ? AND addressId <> ?',
      customId,
      addressId,
    )
}

export const customAddress: Actions = {
  'CustomAddress/List': concerned(customKind.work, call =>
    call.db.all(
      `SELECT addressId, customId, recName, recPhone, recAddress, remark, isDefault, 0 AS isDel FROM CustomAddress
       WHERE customId = ? ORDER BY isDefault DESC, createTime DESC, addressId`,
      customInReach(call),
    ),
  ),

  'CustomAddress/Save': writing.concerned(customKind.work, call => {
    const { db, user } = call
    const { companyId } = user
    const [addressId, customId] = [randomUUID(), customInReach(call)]
    db.insert('CustomAddress', { addressId, companyId, customId, createTime: now(), ...fieldsFrom(call) })
    unmarkOthers(call, customId, addressId)
    return addressId
  }),

  'CustomAddress/Update': writing.concerned(customKind.work, call => {
    const { db, user, body } = call
    const [addressId, customId] = [body.text('addressId'), customInReach(call)]
    const key = { addressId, customId, companyId: user.companyId }
    refuseIf(!db.update('CustomAddress', fieldsFrom(call), key), '送货信息不存在或已删除')
    unmarkOthers(call, customId, addressId)
  }),

  'CustomAddress/Remove': writing.concerned(customKind.work, call => {
    const { db, user, body } = call
    const addressId = body.text('addressId')
    const address = db.one<{ customId: string }>(
      'SELECT customId FROM CustomAddress WHERE addressId = ? AND companyId = ?',
      addressId,
      user.companyId,
    )
    customInReach(call, found(address, '送货信息不存在或已删除').customId)
    db.run('DELETE FROM CustomAddress WHERE addressId = ?', addressId)
  }),
}
