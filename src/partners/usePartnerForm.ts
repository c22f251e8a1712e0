import { toRef } from 'vue'
import { useNewPictures, useSavedPictures } from '@/common/page/pictures'
import { useRecordForm } from '@/common/page/recordForm'
import { askBeforeLeaving } from '@/common/page/unsaved'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import type { AnyPartner, PartnerKind } from '@/common/trade/partners'
import { closePage, thisPage } from '@/shell/pages'
import { isPhone } from '../../rules/phone'

/** What is written down about customers and suppliers alike; amounts as they are typed. */
export interface PartnerForm {
  customName?: string
  supplierName?: string
  classId: string
  className: string
  phone: string
  initAmt: string
  prepaidAmt: string
  address: string
  remark: string
}

type Fault = [field: string, text: string]

/** The form on which a partner is written down, or changed where there is one. `own` are the fields that his kind has besides. */
export function usePartnerForm<Own extends object>(
  kind: PartnerKind,
  saved: AnyPartner | undefined,
  own: Own,
  {
    refuses: refusesOwn,
    sends,
    finish,
    hasMore = () => false,
  }: {
    refuses?: (fields: Own) => Fault | undefined
    sends?: (fields: Partial<PartnerForm & Own>, form: PartnerForm & Own) => object
    /** Awaited before the page is left. */
    finish?: (id: string) => unknown
    /** Whether the user has written more than stands in the form. */
    hasMore?: () => boolean
  } = {},
) {
  const amount = (value: AnyPartner['initAmt']) => (value ? String(value) : '')
  const partnerId = saved?.[kind.id]
  const newPictures = useNewPictures()
  const pictures = partnerId ? useSavedPictures(kind.busiType, () => partnerId) : newPictures
  if ('load' in pictures) void pictures.load()
  const page = thisPage()

  const known = {
    [kind.name]: saved?.[kind.name] ?? '',
    classId: saved?.classId ?? '',
    className: saved?.className ?? '',
    phone: saved?.phone ?? '',
    initAmt: amount(saved?.initAmt),
    prepaidAmt: amount(saved?.prepaidAmt),
    address: saved?.address ?? '',
    remark: saved?.remark ?? '',
    ...own,
  } as PartnerForm & Own
  const form = useRecordForm(known, {
    id: kind.id,
    save: kind.save,
    update: kind.update,
    flag: kind.flag,
    sends,
    refuses(fields) {
      const { [kind.name]: name, classId, phone } = fields
      if (!name) return [kind.name, `请填写${kind.label}名称`]
      if (!classId) return ['classId', '请选择分类']
      if (phone && phone !== known.phone && !isPhone(phone)) return ['phone', '请输入正确的电话号码']
      return refusesOwn?.(fields)
    },
    done: isNew => (isNew ? '保存成功' : `修改${kind.label}成功`),
    async saved(id) {
      await finish?.(id)
      closePage(page)
    },
  })
  form.open({ ...known, [kind.id]: partnerId })
  askBeforeLeaving(kind.label, () => newPictures.items.length > 0 || form.hasChanged() || hasMore(), form)

  /** His number, taken when the form opens. */
  let code = ''
  if (!saved)
    void post($appUrl.URL_Billno_Generator, { busiType: kind.busiType, ctype: 1 }).then(reply => {
      if (reply.invStaus) code = reply.returnData
    })

  const save = () =>
    form.save(async () => {
      if (saved) return {}
      const annexList = await newPictures.upload()
      return annexList && { [kind.id.replace('Id', 'Code')]: code, annexList }
    })

  return { form: form.fields, pictures, isBusy: toRef(form, 'isBusy'), save }
}
