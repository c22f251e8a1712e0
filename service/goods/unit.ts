/*
 * Lists, adds and changes the units that goods are counted in. No row is deleted here: an update
 * sets isDel, and the list shows either the deleted units or the others. Save and Update both get
 * their name from newName, so the same limits hold for new and changed names.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { ownRecord, refuseTaken } from '../masterRecords.ts'
import type { Right } from '../people/menus.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** Units are added in their own list and wherever goods are entered. */
const editors: Right[] = ['unit.see', 'product.add', 'product.change']

export const unit: Actions = {
  'Unit/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`unitId, unitName, isDecimal, status, isDel`,
      from: sql`Unit`,
      where: new Where(sql`companyId = ${user.companyId} AND isDel = ${body.flag('isDel')}`)
        .andIf(sql`status = ${body.text('status')}`)
        .search(body.text('unitName'), 'unitName'),
      order: sql`sort`,
    }),
  ),

  'Unit/Save': writing.allowed(editors, call => {
    const { db, user, body } = call
    const unitName = newName(call)
    const unitId = randomUUID()
    db.insert('Unit', { unitId, companyId: user.companyId, unitName, isDecimal: body.flag('isDecimal') })
    return unitId
  }),

  'Unit/Update': writing.allowed(editors, call => {
    const { db, user, body } = call
    const { unitId } = ownRecord(call, 'Unit', body.text('unitId'), '单位不存在或已删除')
    const isDel = body.flag('isDel')
    refuseIf(
      isDel &&
        db.one(
          sql`SELECT 1 FROM ProductUnit JOIN Product USING (productId) WHERE unitId = ${unitId} AND isDel = 0`,
        ),
      '已被使用，不可删除',
    )
    // A serial number belongs to a whole piece, so a unit of such goods cannot start to allow
    // fractions. The query asks for isDecimal = 0, the state before this update: a unit that has
    // decimals already is not refused. Product.isDel is written in full because Unit has an isDel
    // too.
    refuseIf(
      body.flag('isDecimal') &&
        db.one(
          sql`SELECT 1 FROM Unit JOIN ProductUnit USING (unitId) JOIN Product USING (productId)
            WHERE unitId = ${unitId} AND isDecimal = 0 AND isSerial = 1 AND Product.isDel = 0`,
        ),
      '已有序列号商品使用该单位，不可允许小数',
    )
    db.update(
      'Unit',
      {
        unitName: body.has('unitName') ? newName(call, unitId) : undefined,
        isDecimal: body.flagIfSent('isDecimal'),
        status: body.flagIfSent('status'),
        isDel,
      },
      { unitId, companyId: user.companyId },
    )
  }),
}

/**
 * An update hands over the unit's own id, so that keeping its name is no clash; a new unit has
 * none yet.
 */
function newName(call: Call, unitId = ''): string {
  const unitName = call.body.required('unitName', '请输入单位名称', 20)
  refuseTaken(call, 'Unit', 'unitName', unitName, unitId, '单位名称已存在')
  return unitName
}
