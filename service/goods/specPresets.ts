/*
 * Lists, adds, changes and deletes the specification presets of a company, each a name with a list
 * of values kept in one text. Listing takes a signed-in user, the other actions the right
 * product.add. What is stored may or may not have brackets around it: valuesIn reads both, and an
 * update that sends values writes them with brackets.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import type { Body } from '../body.ts'
import { pageOf, Where } from '../query.ts'
import { knownRecord } from '../masterRecords.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** "[白色,蓝色]" */
const valuesIn = (text: string) => text.replace(/^\[|\]$/g, '').split(',')
/**
 * "[白色,蓝色]" and "白色,蓝色" give the same two values. Empty text is refused before the split, which
 * would make one empty value of it.
 */
const valuesOn = (form: Body) => valuesIn(form.required('paramValue', '请输入属性值', 510))

/** Specifications kept ready for new goods, such as 颜色 with its colours. Goods copy them: a change touches none. */
export const spec: Actions = {
  'SysSpec/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`specTemplateId, paramName, paramValue`,
      from: sql`SysSpec`,
      where: new Where(sql`companyId = ${user.companyId}`),
      order: sql`sort`,
    }),
  ),

  'SysSpec/Save': writing.allowed('product.add', ({ db, user, body }) => {
    const paramName = body.required('paramName', '请输入规格名称', 50)
    refuseIf(
      db.one(sql`SELECT 1 FROM SysSpec WHERE companyId = ${user.companyId} AND paramName = ${paramName}`),
      '规格名称重复',
    )
    const paramValue = body.required('paramValue', '请输入属性值', 510)
    const specTemplateId = randomUUID()
    db.insert('SysSpec', { specTemplateId, companyId: user.companyId, paramName, paramValue })
    return specTemplateId
  }),

  'SysSpec/Update': writing.allowed('product.add', call => {
    const { db, body } = call
    const { specTemplateId, paramValue } = knownRecord(
      call,
      'SysSpec',
      body.text('specTemplateId'),
      '规格不存在或已删除',
    )
    const written = body.said(false, {
      paramName: () => body.required('paramName', '请输入规格名称', 50),
      paramValue: () => `[${body.ticked('paramValue', valuesIn(paramValue), valuesOn)}]`,
    })
    db.update('SysSpec', written, { specTemplateId })
  }),

  'SysSpec/Remove': writing.allowed('product.add', ({ db, user, body }) => {
    const specTemplateId = body.text('specTemplateId')
    // An id that is unknown or belongs to another company matches no row: nothing is deleted, and
    // no refusal tells of it.
    db.run(
      sql`DELETE FROM SysSpec WHERE specTemplateId = ${specTemplateId} AND companyId = ${user.companyId}`,
    )
  }),
}
