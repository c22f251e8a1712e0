import { useRecordForm } from '@/common/page/recordForm'
import { markChanged } from '@/common/page/refreshFlag'
import { askBeforeLeaving } from '@/common/page/unsaved'
import { $appUrl } from '@/common/request/appUrl'
import { seesStores } from '@/common/session/scope'
import { closePage, thisPage } from '@/shell/pages'
import type { Person } from './person'

/** What is written down about everyone who works in the company. */
export interface PersonFields {
  branchId: string
  branchName: string
  userName: string
  remark: string
}

interface More<Own> {
  refuses?: (fields: Own) => [field: string, text: string] | false
  sends?: (fields: Partial<Own>) => object
}

/**
 * The form of somebody new, or of who is known already; it stands on `PersonForm`. `own` is what else the page says of
 * him, as it is now.
 */
export function usePersonForm<Own extends object>(
  { noun, type, person }: { noun: string; type: number; person?: Person },
  own: Own,
  { refuses, sends = fields => fields }: More<Own> = {},
) {
  const { branchId = '', branchName = '', userName = '', remark = '' } = person ?? {}
  const page = thisPage()
  function leave() {
    markChanged('isDorefreshUser')
    closePage(page)
  }
  const form = useRecordForm<PersonFields & Own>(
    { branchId, branchName, userName, remark, ...own },
    {
      id: 'userId',
      save: $appUrl.URL_User_Save,
      update: $appUrl.URL_User_Update,
      flag: 'isDorefreshUser',
      refuses(fields) {
        if (seesStores() && !fields.branchId) return ['branchId', '请选择门店']
        if (!fields.userName) return ['userName', '请输员工名称']
        return refuses?.(fields)
      },
      sends: ({ branchId, branchName: _, userName, remark, ...rest }) => ({
        type,
        userName,
        remark,
        ...sends(rest as Partial<Own>),
        belongBranchId: seesStores() ? branchId : undefined,
      }),
      done: isNew => (isNew ? '保存成功！' : '修改成功！'),
      saved: leave,
    },
  )
  form.open(person && { userId: person.userId })
  askBeforeLeaving(noun, form.hasChanged, form)
  return { noun, person, form, leave }
}
