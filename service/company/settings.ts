import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { settleReceived } from '../documents/settle.ts'
import { knownRecord } from '../masterRecords.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { settingOf } from './settingOf.ts'

/** Settings that ordinary work writes; all others belong to the main account. */
const openToStaff = {
  save: ['Menu', 'companyParas', 'Sale'],
  update: ['companyParas', 'Sale', 'ShowResults'],
}

const columns = raw`paramId, paramCode, paramName, paramValue, paramStatus`

function mayWrite({ user }: Call, code: string, codes: string[]) {
  refuseIf(!user.isAdmin && !codes.includes(code), '无此操作权限')
}

/** What a record holds after a change: another phone may just have turned the flag beside, or added a shortcut. */
function valueAfter({ body }: Call, { paramCode, paramValue }: Row): string | undefined {
  if (!body.has('paramValue')) return
  return paramCode === 'Menu'
    ? body.ticked('paramValue', paramValue.split(';').filter(Boolean)).join(';')
    : body.flags('paramValue', paramValue, ',')
}

/** The company's behaviour switches. A missing record has a meaning of its own, so none is made ahead. */
export const settings: Actions = {
  'AppParam/List': signedIn(({ db, user }) =>
    db.all(sql`SELECT ${columns} FROM AppParam WHERE companyId = ${user.companyId} ORDER BY paramCode`),
  ),

  'AppParam/Detail': signedIn(({ db, user, body }) =>
    db.one(
      sql`SELECT ${columns} FROM AppParam
        WHERE companyId = ${user.companyId} AND paramCode = ${body.text('paramCode')}`,
    ),
  ),

  'AppParam/Save': writing.signedIn(call => {
    const { db, user, body } = call
    const paramCode = body.required('paramCode', '缺少参数编码')
    mayWrite(call, paramCode, openToStaff.save)
    const old = settingOf(db, user.companyId, paramCode)
    // Staff create the shortcuts where there are none; what the main account chose stays.
    if (old && paramCode === 'Menu' && !user.isAdmin) return
    const param = {
      paramName: body.text('paramName'),
      paramValue: old ? valueAfter(call, old) : body.text('paramValue'),
      paramStatus: body.flag('paramStatus'),
    }
    if (old) db.update('AppParam', param, { paramId: old.paramId })
    else db.insert('AppParam', { paramId: randomUUID(), companyId: user.companyId, paramCode, ...param })
    if (paramCode === 'setFinance') settleReceived(call)
  }),

  'AppParam/Update': writing.signedIn(call => {
    const { db, body } = call
    const old = knownRecord(call, 'AppParam', body.text('paramId'))
    mayWrite(call, old.paramCode, openToStaff.update)
    const param = { paramValue: valueAfter(call, old), paramStatus: body.flagIfSent('paramStatus') }
    db.update('AppParam', param, { paramId: old.paramId })
    if (old.paramCode === 'setFinance') settleReceived(call)
  }),
}
