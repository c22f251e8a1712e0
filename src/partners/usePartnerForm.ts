import { reactive, ref } from 'vue'
import { useNewPictures, useSavedPictures } from '@/common/page/pictures'
import { markChanged } from '@/common/page/refreshFlag'
import { refuse } from '@/common/page/refuse'
import { askBeforeLeaving } from '@/common/page/unsaved'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import type { AnyPartner, PartnerKind } from '@/common/trade/partners'
import { isPhone } from '@/common/values/checkMobile'
import { changesOf } from '@/common/values/lists'
import { toast } from '@/shell/feedback'
import { closePage, thisPage } from '@/shell/pages'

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

/**
 * The form on which a partner is written down, or changed where there is one: then only what was changed here is sent,
 * so that what a colleague changed meanwhile stays. `own` are the fields that his kind has besides.
 */
export function usePartnerForm<Own extends object>(
  kind: PartnerKind,
  saved: AnyPartner | undefined,
  own: Own,
  /** Whether the user has written more than stands in the form. */
  hasMore: () => boolean = () => false,
) {
  const amount = (value: AnyPartner['initAmt']) => (value ? String(value) : '')
  const before = {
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
  const form = reactive({ ...before }) as PartnerForm & Own
  const changes = () => changesOf(before, form)
  const partnerId = saved?.[kind.id]
  const newPictures = useNewPictures()
  const pictures = partnerId ? useSavedPictures(kind.busiType, () => partnerId) : newPictures
  if ('load' in pictures) void pictures.load()
  const page = thisPage()
  const isBusy = ref(false)
  askBeforeLeaving(
    kind.label,
    () => newPictures.items.length > 0 || Object.keys(changes()).length > 0 || hasMore(),
  )

  /** His number, taken when the form opens: a save whose reply got lost is known by it. */
  let code = ''
  if (!saved)
    void post($appUrl.URL_Billno_Generator, { busiType: kind.busiType, ctype: 1 }).then(reply => {
      if (reply.invStaus) code = reply.returnData
    })

  /** `added` goes with what was typed; `finish` is awaited before the page is left. */
  async function save({ fault, added, finish }: Saving = {}): Promise<unknown> {
    const { id, name, label } = kind
    if (!form[name]) return refuse(name, `请填写${label}名称`)
    if (!form.classId) return refuse('classId', '请选择分类')
    if (form.phone && form.phone !== before.phone && !isPhone(form.phone))
      return refuse('phone', '请输入正确的电话号码')
    if (fault) return refuse(...fault)

    isBusy.value = true
    const reply = partnerId
      ? await post<string>(kind.update, {
          [id]: partnerId,
          ...changes(),
          ...added,
          ...(saved.status && { status: 0 }),
        })
      : await post<string>(kind.save, {
          ...form,
          [id.replace('Id', 'Code')]: code,
          annexList: await newPictures.upload(),
          ...added,
        })
    if (reply.invStaus) await finish?.(reply.returnData)
    isBusy.value = false
    if (!reply.invStaus) return refuse(reply.invField, reply.invMessage || '保存失败！')
    toast(saved ? `修改${label}成功` : '保存成功')
    markChanged(kind.flag)
    closePage(page)
  }

  return { form, pictures, isBusy, save }
}

interface Saving {
  fault?: Fault
  added?: object
  finish?: (id: string) => unknown
}
