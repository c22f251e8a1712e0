/*
 * Lists, adds, changes and removes the delivery addresses of customers. Whoever works with
 * customers may do so, but each action first passes `customInReach`, so an address is as visible
 * as its customer. Saving and updating read the body through `written` and afterwards let
 * `unmarkOthers` take the default mark from the customer's other addresses.
 */
import { randomUUID } from 'node:crypto'
import { concerned, writing, type Actions, type Call } from '../action.ts'
import { knownRecord } from '../masterRecords.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'
import { customInReach } from './custom.ts'
import { customKind } from './partner.ts'

/**
 * The fields are given as functions, so that `body.said` decides which are read; otherwise
 * `required` would refuse an update that leaves a field out.
 */
const written = ({ body }: Call, isNew: boolean) =>
  body.said(isNew, {
    recName: () => body.required('recName', '请填写联系人名称', 50),
    recPhone: () => body.required('recPhone', '请填写联系人电话', 50),
    recAddress: () => body.required('recAddress', '请填写送货地址', 200),
    remark: () => body.text('remark', 200),
    isDefault: () => body.flag('isDefault'),
  })

/** The address that a body names, of a customer in the caller's reach. */
function ownAddress(call: Call) {
  // The body names the address alone. Its customer is taken from the stored row, so a `customId`
  // in the body cannot stand in for the real one.
  const named = call.body.text('addressId')
  const { addressId, customId } = knownRecord(call, 'CustomAddress', named, '送货信息不存在或已删除')
  return { addressId, customId: customInReach(call, customId) }
}

/** A customer has one default address at most: the one marked last. */
function unmarkOthers({ db, body }: Call, customId: string, addressId: string) {
  // Runs after the address is written, so that one must be excepted or it would lose its own mark.
  if (body.flag('isDefault'))
    db.run(
      sql`UPDATE CustomAddress SET isDefault = 0 WHERE customId = ${customId} AND addressId <> ${addressId}`,
    )
}

export const customAddress: Actions = {
  'CustomAddress/List': concerned(customKind.work, call =>
    call.db.all(
      sql`SELECT addressId, customId, recName, recPhone, recAddress, remark, isDefault, 0 AS isDel
        FROM CustomAddress
        WHERE customId = ${customInReach(call)} ORDER BY isDefault DESC, createTime DESC, addressId`,
    ),
  ),

  'CustomAddress/Save': writing.concerned(customKind.work, call => {
    const { db, user } = call
    const { companyId } = user
    const [addressId, customId] = [randomUUID(), customInReach(call)]
    db.insert('CustomAddress', { addressId, companyId, customId, createTime: now(), ...written(call, true) })
    unmarkOthers(call, customId, addressId)
    return addressId
  }),

  'CustomAddress/Update': writing.concerned(customKind.work, call => {
    const { addressId, customId } = ownAddress(call)
    call.db.update('CustomAddress', written(call, false), { addressId })
    unmarkOthers(call, customId, addressId)
  }),

  'CustomAddress/Remove': writing.concerned(customKind.work, call => {
    // `ownAddress` throws before the statement runs, so a refused address stays.
    call.db.run(sql`DELETE FROM CustomAddress WHERE addressId = ${ownAddress(call).addressId}`)
  }),
}
