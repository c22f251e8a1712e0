import { allowed, type Actions } from '../action.ts'
import { refuseIf, Refusal } from '../refusal.ts'

export const points: Actions = {
  /** Sets what each customer begins with; it adds nothing. */
  'CustomPoint/BatchSetInitPoints': allowed('60004M', ({ db, user, body }) => {
    for (const row of body.rows('customInitPointsArrays')) {
      const initPoints = row.amount('initPoints')
      if (initPoints === null) throw new Refusal('请输入期初积分值', '', 'initPoints')
      if (initPoints < 0) throw new Refusal('期初积分值不能为负数', '', 'initPoints')
      const key = { customId: row.text('customId'), companyId: user.companyId, isDel: 0 }
      refuseIf(!db.update('Custom', { initPoints }, key), '客户不存在或已删除')
    }
  }),
}
