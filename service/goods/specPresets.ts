import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'

/** Specifications kept ready for new goods, such as 颜色 with its colours. Goods copy them: a change touches none. */
export const spec: Actions = {
  'SysSpec/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: 'specTemplateId, paramName, paramValue',
      from: 'SysSpec',
      where: new Where('companyId = ?', user.companyId),
      order: 'sort',
    }),
  ),

  'SysSpec/Save': writing.allowed('product.add', ({ db, user, body }) => {
    const paramName = body.required('paramName', '请输入规格名称', 50)
    refuseIf(
      db.one('SELECT 1 FROM SysSpec WHERE companyId = ? AND paramName = ?', user.companyId, paramName),
      '规格名称重复',
    )
    const paramValue = body.required('paramValue', '请输入属性值', 510)
    db.insert('SysSpec', { specTemplateId: randomUUID(), companyId: user.companyId, paramName, paramValue })
  }),

  'SysSpec/Update': writing.allowed('product.add', ({ db, user, body }) => {
    const changed = db.update(
      'SysSpec',
      {
        paramName: body.required('paramName', '请输入规格名称', 50),
        paramValue: body.required('paramValue', '请输入属性值', 510),
      },
      { specTemplateId: body.text('specTemplateId'), companyId: user.companyId },
    )
    refuseIf(!changed, '规格不存在或已删除')
  }),

  'SysSpec/Remove': writing.allowed('product.add', ({ db, user, body }) => {
    const specTemplateId = body.text('specTemplateId')
    db.run('DELETE FROM SysSpec WHERE specTemplateId = ? AND companyId = ?', specTemplateId, user.companyId)
  }),
}
