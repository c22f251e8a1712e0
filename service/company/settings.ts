import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { settleReceived } from '../documents/writeOffs.ts'
import { found, refuseIf } from '../refusal.ts'

/** Settings that ordinary work writes; all others belong to the main account. */
const openToStaff = {
  save: ['Menu', 'companyParas', 'Sale'],
  update: ['companyParas', 'Sale', 'ShowResults'],
}

const columns = 'paramId, paramCode, paramName, paramValue, paramStatus'

function mayWrite({ user }: Call, code: string, codes: string[]) {
  refuseIf(!user.isAdmin && !codes.includes(code), '无此操作权限')
}

/**
 * What a record holds after a change. Of a list of flags only the place that was turned counts: another phone may just
 * have turned its neighbour. A tax that two phones turn on for the first time keeps the rate that one of them typed.
 */
function valueAfter({ body }: Call, stored: string): string | undefined {
  const sent = body.textIfSent('paramValue')
  if (sent === '0' && ['SaleTax', 'BuyTax'].includes(body.text('paramCode'))) return stored
  if (sent === undefined || !body.has('place')) return sent
  const place = body.whole('place')
  const [flags, known] = [sent.split(','), stored.split(',')]
  return flags.map((flag, i) => (i === place ? flag : known[i] || flag)).join()
}

/** The company's behaviour switches. A missing record has a meaning of its own, so none is made ahead. */
export const settings: Actions = {
  'AppParam/List': signedIn(({ db, user }) =>
    db.all(`SELECT ${columns} FROM AppParam WHERE companyId = ? ORDER BY paramCode`, user.companyId),
  ),

  'AppParam/Detail': signedIn(({ db, user, body }) =>
    db.one(
      `SELECT ${columns} FROM AppParam WHERE companyId = ? AND paramCode = ?`,
      user.companyId,
      body.text('paramCode'),
    ),
  ),

  'AppParam/Save': writing.signedIn(call => {
    const { db, user, body } = call
    const paramCode = body.required('paramCode', '缺少参数编码')
    mayWrite(call, paramCode, openToStaff.save)
    const old = db.one(
      'SELECT paramId, paramValue FROM AppParam WHERE companyId = ? AND paramCode = ?',
      user.companyId,
      paramCode,
    )
    // Staff create the shortcuts where there are none; what the main account chose stays.
    if (old && paramCode === 'Menu' && !user.isAdmin) return
    const param = {
      paramName: body.text('paramName'),
      paramValue: old ? valueAfter(call, old.paramValue) : body.text('paramValue'),
      paramStatus: body.flag('paramStatus'),
    }
    if (old) db.update('AppParam', param, { paramId: old.paramId })
    else db.insert('AppParam', { paramId: randomUUID(), companyId: user.companyId, paramCode, ...param })
    if (paramCode === 'setFinance') settleReceived(call)
  }),

  'AppParam/Update': writing.signedIn(call => {
    const { db, user, body } = call
    const key = { companyId: user.companyId, paramId: body.text('paramId') }
    const { paramCode, paramValue } = found(
      db.one(
        'SELECT paramCode, paramValue FROM AppParam WHERE companyId = ? AND paramId = ?',
        ...Object.values(key),
      ),
    )
    mayWrite(call, paramCode, openToStaff.update)
    db.update(
      'AppParam',
      { paramValue: valueAfter(call, paramValue), paramStatus: body.flagIfSent('paramStatus') },
      key,
    )
    if (paramCode === 'setFinance') settleReceived(call)
  }),
}
